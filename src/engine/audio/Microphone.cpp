#include "engine/audio/Microphone.h"

#include <SDL.h>

#include <array>
#include <atomic>
#include <deque>
#include <functional>
#include <mutex>
#include <utility>

#include "engine/audio/AudioSystem.h"
#include "engine/runtime/ThreadPool.h"

namespace Engine {
namespace {

/// Runs work on a worker thread, because opening or closing a microphone takes the system up to 0.2 s, and
/// longer while it asks the player for permission. The order is kept: phones don't open a second microphone
/// before the first one is closed.
class TaskQueue {
  public:
    static TaskQueue& Shared() {
        static auto& queue = *new TaskQueue;
        return queue;
    }
    void Add(std::function<void()> work) {
        const std::lock_guard lock(_mutex);
        _works.push_back(std::move(work));
        if (!std::exchange(_isServed, true)) ThreadPool::Queue([this] { Serve(); });
    }

  private:
    void Serve() {
        while (const std::function<void()> work = Next()) work();
    }
    std::function<void()> Next() {
        const std::lock_guard lock(_mutex);
        if (_works.empty()) {
            _isServed = false;
            return nullptr;
        }
        std::function<void()> work = std::move(_works.front());
        _works.pop_front();
        return work;
    }

    std::mutex _mutex;
    std::deque<std::function<void()>> _works;
    bool _isServed = false;
};

class Recording {
  public:
    void Open(int frequency) {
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
        if (const SDL_AudioDeviceID device = _device.exchange(0)) SDL_CloseAudioDevice(device);
    }

    /// Called when the microphone is no longer needed, so that it isn't opened if it has not been yet.
    void GiveUp() { _isOver = true; }
    bool HasFailed() const { return _hasFailed; }
    /// 0 until it is open.
    SDL_AudioDeviceID Device() const { return _device; }

  private:
    std::atomic<SDL_AudioDeviceID> _device = 0;
    std::atomic<bool> _hasFailed = false;
    std::atomic<bool> _isOver = false;
};

class MachineInput : public Microphone::Input {
  public:
    explicit MachineInput(int frequency) : _hasSound(AudioSystem::IsAvailable()) {
        if (_hasSound)
            TaskQueue::Shared().Add([recording = _recording, frequency] { recording->Open(frequency); });
    }
    ~MachineInput() override {
        _recording->GiveUp();
        if (_hasSound) TaskQueue::Shared().Add([recording = _recording] { recording->Close(); });
    }
    bool IsAvailable() const override { return _hasSound && !_recording->HasFailed(); }
    size_t Read(std::span<float> samples, int) override {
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
        if (!machine->IsAvailable()) return nullptr;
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
    return Shared().input && Shared().input->IsAvailable();
}

int Microphone::Position() {
    State& state = Shared();
    if (!state.input) return 0;
    std::array<float, 1024> heard;
    while (const size_t count = state.input->Read(heard, state.clip->Frequency())) {
        state.clip->SetData(std::span(heard).first(count), state.position);
        state.position = (state.position + int(count)) % state.clip->Samples();
    }
    return state.position;
}

void Microphone::SetInput(std::shared_ptr<Input> input) {
    Shared().given = std::move(input);
}

}  // namespace Engine
