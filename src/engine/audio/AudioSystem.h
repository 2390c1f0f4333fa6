#pragma once

#include <map>
#include <optional>

#include "engine/audio/Mixer.h"
#include "engine/audio/SoundEvent.h"
#include "engine/math/Vector3.h"
#include "engine/scene/Component.h"

namespace Engine {

class AudioSystem;

/// A sound event that can be started any number of times. Without a position it sounds the same everywhere.
class SoundInstance {
  public:
    /// Kept from one start to the next. An unknown name records an error.
    void SetParameter(const std::string& name, float value);
    void SetPosition(const Vector3& position) { _position = position; }

    /// A playing one starts again.
    void Start();
    /// At once, without a fade.
    void Stop();
    /// It plays on to its end, but can be neither started nor stopped any more. Harmless when it was done
    /// before.
    void Release();

    bool IsPlaying() const { return _isStarted; }

  private:
    friend class AudioSystem;
    struct LayerState {
        Mixer::Voice voice = 0;
        bool isOn = false;
        float volume = 1;
    };

    void Update();
    bool IsWanted(const SoundLayer& layer) const;
    float ParameterOf(const std::string& name) const;
    Mixer::Sound SoundOf(const SoundLayer& layer) const;

    AudioSystem* _system = nullptr;  // null once that has gone
    bool _isReleased = false;
    std::string _path;
    AssetRef<SoundEvent> _event;  // none: an unknown path, silent
    std::map<std::string, float> _parameters;
    std::optional<Vector3> _position;
    std::vector<LayerState> _layers;
    bool _isStarted = false;
};
using SoundInstanceRef = std::shared_ptr<SoundInstance>;

/// All that sounds in a world. What would be heard can be read back, so nothing here needs a loudspeaker.
class AudioSystem {
  public:
    explicit AudioSystem(World& world);
    ~AudioSystem();
    static AudioSystem& Current();

    /// Opens the loudspeaker. A machine without one stays silent.
    void OpenDevice();
    bool HasDevice() const { return _device != 0; }
    /// The loudspeaker with this number has gone, as headphones that are pulled out. Another one takes its
    /// place, if there is one.
    void ReplaceDevice(uint32_t lost);
    /// Whether this machine can play and record at all.
    static bool IsAvailable();
    /// Where no loudspeaker takes what sounds, it would never end. Once a frame this lets it pass unheard.
    void PassUnheard();

    /// The event at assets/Sounds/PATH. An unknown path records an error and gives a silent instance.
    SoundInstanceRef CreateInstance(const std::string& path);
    /// Has worker threads read an event's sounds, so that no frame waits for them later.
    std::shared_ptr<Operation> Prepare(const std::string& path);

    /// 0 to 1, over everything.
    float ListenerVolume() const { return _listenerVolume; }
    void SetListenerVolume(float volume) { _listenerVolume = volume; }
    /// Of all events: there is one mixing bus, "Master". Another path records an error.
    void SetBusVolume(const std::string& path, float volume);
    float BusVolume() const { return _busVolume; }

    /// Where the player's ears are: the latest enabled AudioListener. Without any, what has a place is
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
    /// What has sounded, the latest last; of a long game the latest 1,000.
    const std::vector<Record>& Records() const { return _records; }
    void ClearRecords() { _records.clear(); }

    // --- For the sounds themselves ---
    Mixer& GetMixer() { return _mixer; }
    void AddRecord(Record record);
    /// Volume on both sides, and muffling, of something at that place.
    Mixer::Sound Locate(const Vector3& position, float near, float far) const;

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

/// Marks the object through whose ears the player hears, usually the main camera.
class AudioListener : public Component {
    REFLECTED(AudioListener, Component)

  protected:
    void WhenEnabled() override;
    void WhenDisabled() override;
};

}  // namespace Engine
