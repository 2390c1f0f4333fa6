#pragma once

#include <map>
#include <optional>

#include "engine/audio/Mixer.h"
#include "engine/audio/SoundEvent.h"
#include "engine/math/Vector3.h"
#include "engine/scene/Component.h"

namespace Engine {

class AudioSystem;

/// A sound event that can be started any number of times. Without a position, it sounds the same everywhere.
class SoundInstance {
  public:
    /// The value is kept between starts. An unknown name is recorded as an error.
    void SetParameter(const std::string& name, float value);
    void SetPosition(const Vector3& position) { _position = position; }

    /// Starts from the beginning if it is already playing.
    void Start();
    /// Stops immediately, without a fade. Repetitions that have already started still play to their end.
    void Stop();
    /// Lets it play to its end. From now on, it can be neither started nor stopped, so stop an endless loop
    /// first. Does nothing if it was already released.
    void Release();

    bool IsPlaying() const { return _isStarted; }

  private:
    friend class AudioSystem;
    struct LayerState {
        Mixer::Voice voice = 0;
        bool isOn = false;
        float pitch = 1;
    };

    void Update();
    bool IsWanted(const SoundLayer& layer) const;
    float ParameterOf(const std::string& name) const;
    Mixer::Sound SoundOf(const SoundLayer& layer) const;

    AudioSystem* _system = nullptr;  // null once the system has been destroyed
    bool _isReleased = false;
    std::string _path;
    AssetRef<SoundEvent> _event;  // null if the path is unknown; the instance is then silent
    std::map<std::string, float> _parameters;
    std::optional<Vector3> _position;
    std::vector<LayerState> _layers;
    bool _isStarted = false;
};
using SoundInstanceRef = std::shared_ptr<SoundInstance>;

/// All sounds of a world. Tests and scripts need no audio device: they read the records or render the mix.
class AudioSystem {
  public:
    explicit AudioSystem(World& world);
    ~AudioSystem();
    static AudioSystem& Current();

    /// Opens the audio device. A machine without one stays silent.
    void OpenDevice();
    bool HasDevice() const { return _device != 0; }
    /// Call this when the audio device with this number is gone, for example because headphones were
    /// unplugged. Another one replaces it, if there is one.
    void ReplaceDevice(uint32_t lost);
    /// Whether this machine can play and record sound at all.
    static bool IsAvailable();
    /// Call this once per frame. If there is no audio device, it renders the sounds and discards the result:
    /// otherwise, they would never end.
    void DiscardOutput();

    /// Creates an instance of the event at assets/Sounds/PATH. If the path is unknown, records an error and
    /// returns a silent instance.
    SoundInstanceRef CreateInstance(const std::string& path);
    /// Reads an event's sounds on worker threads, so that no frame has to wait for them later.
    std::shared_ptr<Operation> Prepare(const std::string& path);

    /// The volume of everything, 0 to 1.
    float ListenerVolume() const { return _listenerVolume; }
    void SetListenerVolume(float volume) { _listenerVolume = volume; }
    /// Sets the volume of all events: there is only one mixing bus, "Master". Any other path is recorded as
    /// an error.
    void SetBusVolume(const std::string& path, float volume);
    float BusVolume() const { return _busVolume; }

    /// The player's ears: the most recently enabled AudioListener. Without one, sounds with a position are
    /// silent.
    Ref<Transform> Listener() const;

    struct Record {
        enum class Kind { Started, Stopped } kind;
        /// The path of the event or the name of the clip.
        std::string sound;
        std::map<std::string, float> parameters;
        std::optional<Vector3> position;
        double time;
    };
    /// The sounds that were started and the events that were stopped, newest last; at most the latest 1,000.
    const std::vector<Record>& Records() const { return _records; }
    void ClearRecords() { _records.clear(); }

    // --- For the sounds themselves ---
    Mixer& GetMixer() { return _mixer; }
    void AddRecord(Record record);
    /// Returns the volume on both sides and the muffling of a sound at this position.
    Mixer::Sound Spatialize(const Vector3& position, float near, float far) const;

  private:
    friend class AudioListener;
    void Update();

    Mixer _mixer;
    std::vector<SoundInstanceRef> _instances;
    std::vector<Ref<Component>> _listeners;
    std::vector<Record> _records;
    float _listenerVolume = 1;
    float _busVolume = 1;
    uint32_t _device = 0;
};

/// Marks the object from which the player hears, usually the main camera.
class AudioListener : public Component {
    REFLECTED(AudioListener, Component)

  protected:
    void WhenEnabled() override;
    void WhenDisabled() override;
};

}  // namespace Engine
