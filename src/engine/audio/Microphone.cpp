#include "engine/audio/Microphone.h"

#include <SDL.h>

#include <array>
#include <atomic>
#include <mutex>

#include "engine/runtime/ThreadPool.h"

namespace Engine {
namespace {

/// A system takes up to a fifth of a second to open or close a microphone, and longer while it asks the
/// player whether the game may. So worker threads wait for it, one at a time.
class Recording {
  public:
    void Open(int frequency) {
        const std::lock_guard lock(Turn());
        if (_isOver) return;
        SDL_AudioSpec wanted{};
        wanted.freq = frequency;
        wanted.format = AUDIO_F32SYS;
        wanted.channels = 1;
        wanted.samples = 256;
        const SDL_AudioDeviceID device = SDL_OpenAudioDevice(nullptr, 1, &wanted, nullptr, 0);
        if (device) SDL_PauseAudioDevice(device, 0);
        _hasFailed = device == 0;
        _device = device;
    }
    void Close() {
        const std::lock_guard lock(Turn());
        _isOver = true;  // it may come before its beginning
        if (const SDL_AudioDeviceID device = _device.exchange(0)) SDL_CloseAudioDevice(device);
    }

    bool HasFailed() const { return _hasFailed; }
    /// 0 until it is open.
    SDL_AudioDeviceID Device() const { return _device; }

  private:
    static std::mutex& Turn() {
        static auto& mutex = *new std::mutex;
        return mutex;
    }

    std::atomic<SDL_AudioDeviceID> _device = 0;
    std::atomic<bool> _hasFailed = false;
    bool _isOver = false;
};

class MachineInput : public Microphone::Input {
  public:
    explicit MachineInput(int frequency) : _hasSound(SDL_InitSubSystem(SDL_INIT_AUDIO) == 0) {
        if (_hasSound) ThreadPool::Queue([recording = _recording, frequency] { recording->Open(frequency); });
    }
    ~MachineInput() override {
        if (_hasSound) ThreadPool::Queue([recording = _recording] { recording->Close(); });
    }
    bool IsThere() const override { return _hasSound && !_recording->HasFailed(); }
    size_t Take(std::span<float> samples, int) override {
        const SDL_AudioDeviceID device = _recording->Device();
        if (!device) return 0;
        return SDL_DequeueAudio(device, samples.data(), Uint32(samples.size_bytes())) / sizeof(float);
    }

  private:
    const bool _hasSound;
    const std::shared_ptr<Recording> _recording = std::make_shared<Recording>();
};

struct State {
    std::shared_ptr<Microphone::Input> given;
    std::shared_ptr<Microphone::Input> input;
    AssetRef<AudioClip> clip;
    int position = 0;
};
State& Shared() {
    static State* const state = new State;
    return *state;
}

}  // namespace

AssetRef<AudioClip> Microphone::Start(int seconds, int frequency) {
    End();
    State& state = Shared();
    state.input = state.given;
    if (!state.input) {
        const auto machine = std::make_shared<MachineInput>(frequency);
        if (!machine->IsThere()) return nullptr;
        state.input = machine;
    }
    state.clip = std::make_shared<AudioClip>("Microphone", seconds * frequency, 1, frequency);
    state.position = 0;
    return state.clip;
}

void Microphone::End() {
    Shared().input = nullptr;
    Shared().clip = nullptr;
}

bool Microphone::IsRecording() {
    return Shared().input && Shared().input->IsThere();
}

int Microphone::Position() {
    State& state = Shared();
    if (!state.input) return 0;
    std::array<float, 1024> heard;
    while (const size_t count = state.input->Take(heard, state.clip->Frequency())) {
        state.clip->SetData(std::span(heard).first(count), state.position);
        state.position = (state.position + int(count)) % state.clip->Samples();
    }
    return state.position;
}

void Microphone::SetInput(std::shared_ptr<Input> input) {
    Shared().given = std::move(input);
}

}  // namespace Engine
