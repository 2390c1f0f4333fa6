#include "engine/audio/AudioSystem.h"

#include <SDL.h>

#include <algorithm>
#include <cmath>

#include "engine/math/Numbers.h"
#include "engine/math/Random.h"
#include "engine/runtime/Journal.h"
#include "engine/scene/Assets.h"
#include "engine/scene/Clock.h"
#include "engine/scene/Transform.h"
#include "engine/scene/World.h"

namespace Engine {

FIELDS(SoundLayer::Condition, _parameter, _from, _to)
FIELDS(SoundLayer, _clips, _while, _volume, _pitchSpread, _loops, _interval, _fade, _volumeParameter,
       _volumeCurve)
FIELDS(SoundEvent, _layers, _parameters, _nearDistance, _farDistance, _endsByItself)
FIELDS(AudioListener)

namespace {

constexpr size_t MaxRecords = 1000;
constexpr const char* Bus = "Master";
constexpr const char* Folder = "Sounds/";
/// Every repeating layer has this parameter: its interval in seconds, which replaces the layer's `_interval`.
constexpr const char* Interval = "interval";

}  // namespace

bool SoundEvent::HasParameter(const std::string& name) const {
    if (std::find(_parameters.begin(), _parameters.end(), name) != _parameters.end()) return true;
    return std::any_of(_layers.begin(), _layers.end(), [&](const SoundLayer& layer) {
        if (layer._interval > 0 && name == Interval) return true;
        return layer._volumeParameter == name || std::any_of(layer._while.begin(), layer._while.end(),
                                                             [&](const SoundLayer::Condition& condition) {
                                                                 return condition._parameter == name;
                                                             });
    });
}

// --- Instances ---

void SoundInstance::SetParameter(const std::string& name, float value) {
    if (_event && !_event->HasParameter(name)) {
        Journal::Error("the sound '" + _path + "' has no parameter '" + name + "'");
        return;
    }
    _parameters[name] = value;
}

void SoundInstance::Start() {
    if (!_system || _isReleased || !_event) return;
    for (LayerState& layer : _layers) {
        _system->GetMixer().Stop(layer.voice);
        layer = {};
    }
    _isStarted = true;
    _system->AddRecord({AudioSystem::Record::Kind::Started, _path, _parameters, _position, 0});
    Update();
}

void SoundInstance::Stop() {
    if (!_system || _isReleased || !_isStarted) return;
    for (const LayerState& layer : _layers) _system->GetMixer().Stop(layer.voice);
    _isStarted = false;
    _system->AddRecord({AudioSystem::Record::Kind::Stopped, _path, _parameters, _position, 0});
}

void SoundInstance::Release() {
    _isReleased = true;
}

float SoundInstance::ParameterOf(const std::string& name) const {
    const auto found = _parameters.find(name);
    return found == _parameters.end() ? 0 : found->second;
}

bool SoundInstance::IsWanted(const SoundLayer& layer) const {
    return std::all_of(layer._while.begin(), layer._while.end(), [&](const SoundLayer::Condition& condition) {
        const float value = ParameterOf(condition._parameter);
        return value >= condition._from && value <= condition._to;
    });
}

Mixer::Sound SoundInstance::SoundOf(const SoundLayer& layer) const {
    Mixer::Sound sound;
    if (_position) sound = _system->Spatialize(*_position, _event->NearDistance(), _event->FarDistance());
    float volume = layer._volume * _system->ListenerVolume() * _system->BusVolume();
    if (!layer._volumeParameter.empty())
        volume *= layer._volumeCurve.Evaluate(ParameterOf(layer._volumeParameter));
    sound.left *= volume;
    sound.right *= volume;
    return sound;
}

/// Starts and stops layers according to the parameters that they follow.
void SoundInstance::Update() {
    if (!_isStarted || !_system) return;
    Mixer& mixer = _system->GetMixer();
    bool sounds = false;
    for (size_t i = 0; i < _layers.size(); i++) {
        const SoundLayer& layer = _event->Layers()[i];
        LayerState& state = _layers[i];
        const bool isWanted = IsWanted(layer);
        if (isWanted && !state.isOn && !layer._clips.empty()) {
            const auto& clip = layer._clips[size_t(Random::Shared().Int(0, int(layer._clips.size())))];
            Mixer::Play play{clip.Shared(), SoundOf(layer), layer._loops, layer._interval,
                             layer._pitchSpread};
            if (const float interval = ParameterOf(Interval); play.interval > 0 && interval > 0) {
                play.interval = interval;
            }
            play.sound.pitch = 1 + Random::Shared().Float(-layer._pitchSpread, layer._pitchSpread);
            state.pitch = play.sound.pitch;
            state.voice = mixer.Start(play);
        } else if (isWanted || mixer.IsPlaying(state.voice)) {
            Mixer::Sound sound = SoundOf(layer);
            sound.pitch = state.pitch;
            mixer.Change(state.voice, sound);
        }
        if (!isWanted && state.isOn) {
            if (layer._fade > 0) {
                mixer.Stop(state.voice, layer._fade);
            } else {
                mixer.Release(state.voice);
            }
        }
        state.isOn = isWanted;
        sounds |= mixer.IsPlaying(state.voice);
    }
    if (!sounds && (_event->EndsByItself() || _isReleased)) _isStarted = false;
}

// --- System ---

AudioSystem::AudioSystem(World& world) {
    world.AddWork(World::Stage::Layout, [this] { Update(); });
}

AudioSystem::~AudioSystem() {
    if (_device) SDL_CloseAudioDevice(_device);
    for (const SoundInstanceRef& instance : _instances) instance->_system = nullptr;
}

AudioSystem& AudioSystem::Current() {
    return World::Current().System<AudioSystem>();
}

bool AudioSystem::IsAvailable() {
    // SDL counts the calls that initialise audio in one byte. After 256 of them it would start again at 0,
    // and close the audio device.
    return SDL_WasInit(SDL_INIT_AUDIO) != 0 || SDL_InitSubSystem(SDL_INIT_AUDIO) == 0;
}

void AudioSystem::OpenDevice() {
    if (_device || !IsAvailable()) return;
    SDL_AudioSpec wanted{};
    wanted.freq = Mixer::Frequency;
    wanted.format = AUDIO_F32SYS;
    wanted.channels = 2;
    wanted.samples = 512;
    wanted.userdata = &_mixer;
    wanted.callback = [](void* mixer, Uint8* bytes, int length) {
        static_cast<Mixer*>(mixer)->Render({reinterpret_cast<float*>(bytes), size_t(length) / sizeof(float)});
    };
    _device = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
    if (_device) SDL_PauseAudioDevice(_device, 0);
}

void AudioSystem::ReplaceDevice(uint32_t lost) {
    if (lost != _device) return;
    SDL_CloseAudioDevice(std::exchange(_device, 0));
    OpenDevice();
}

void AudioSystem::DiscardOutput() {
    if (_device) return;
    std::vector<float> unheard(2 * size_t(Clock::FrameTime() * Mixer::Frequency));
    _mixer.Render(unheard);
}

SoundInstanceRef AudioSystem::CreateInstance(const std::string& path) {
    auto instance = std::make_shared<SoundInstance>();
    instance->_system = this;
    instance->_path = path;
    instance->_event = Assets::Load<SoundEvent>(Folder + path);
    if (!instance->_event) {
        Journal::Error("there is no sound '" + path + "'");
    } else {
        instance->_layers.resize(instance->_event->Layers().size());
    }
    _instances.push_back(instance);
    return instance;
}

std::shared_ptr<Operation> AudioSystem::Prepare(const std::string& path) {
    return Assets::LoadAsync<SoundEvent>(Folder + path);
}

void AudioSystem::SetBusVolume(const std::string& path, float volume) {
    if (path != Bus) {
        Journal::Error("there is no mixing bus '" + path + "'");
        return;
    }
    _busVolume = volume;
}

Ref<Transform> AudioSystem::Listener() const {
    return _listeners.empty() ? nullptr : _listeners.back()->GetTransform();
}

void AudioSystem::AddRecord(Record record) {
    record.time = Clock::Time();
    if (_records.size() >= MaxRecords) _records.erase(_records.begin(), _records.begin() + MaxRecords / 2);
    _records.push_back(std::move(record));
}

Mixer::Sound AudioSystem::Spatialize(const Vector3& position, float near, float far) const {
    const Ref<Transform> ears = Listener();
    if (!ears) return {.left = 0, .right = 0};
    const Vector3 offset = ears->PointToLocal(position);
    const float distance = offset.Length();
    // A single sound whose position is not a number would drown out all others.
    if (!std::isfinite(distance)) return {.left = 0, .right = 0};
    // The volume falls with the distance, as in reality, and reaches 0 at the far end.
    const float reach = far > near ? Clamp((far - distance) / (far - near), 0.0f, 1.0f) : 1.0f;
    const float volume = reach * near / std::max(near, distance * 0.5f);
    const float side = distance > 0.01f ? offset.x / distance : 0;   // -1 left, 1 right
    const float front = distance > 0.01f ? offset.z / distance : 1;  // -1 behind
    const float angle = (side * 0.8f + 1) * Pi / 4;                  // each ear always hears something
    constexpr float inTheMiddle = 1.41421356f;
    return {.left = volume * std::cos(angle) * inTheMiddle,
            .right = volume * std::sin(angle) * inTheMiddle,
            .pitch = 1,
            .muffling = Clamp(-front, 0.0f, 1.0f) * 0.4f + (1 - reach) * 0.3f};
}

void AudioSystem::Update() {
    std::erase_if(_listeners, [](const Ref<Component>& listener) { return !listener; });
    // Don't copy the list: a match has thousands of instances, because each weapon has its own.
    for (const SoundInstanceRef& instance : _instances) instance->Update();
    // A released instance plays to its end; one that nothing else refers to can never start again.
    std::erase_if(_instances, [](const SoundInstanceRef& instance) {
        return !instance->_isStarted && (instance->_isReleased || instance.use_count() == 1);
    });
}

void AudioListener::WhenEnabled() {
    AudioSystem::Current()._listeners.push_back(this);
}
void AudioListener::WhenDisabled() {
    std::erase(AudioSystem::Current()._listeners, Ref<Component>(this));
}

}  // namespace Engine
