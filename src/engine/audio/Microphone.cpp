#include "engine/audio/Microphone.h"

#include <SDL.h>

#include <array>

#include "engine/runtime/Journal.h"

namespace Engine {
namespace {

class MachineInput : public Microphone::Input {
  public:
    explicit MachineInput(int frequency) {
        SDL_AudioSpec wanted{};
        wanted.freq = frequency;
        wanted.format = AUDIO_F32SYS;
        wanted.channels = 1;
        wanted.samples = 256;
        if (SDL_InitSubSystem(SDL_INIT_AUDIO) == 0)
            _device = SDL_OpenAudioDevice(nullptr, 1, &wanted, nullptr, 0);
        if (_device) SDL_PauseAudioDevice(_device, 0);
    }
    ~MachineInput() override {
        if (_device) SDL_CloseAudioDevice(_device);
    }
    bool IsThere() const { return _device != 0; }
    size_t Take(std::span<float> samples, int) override {
        return SDL_DequeueAudio(_device, samples.data(), Uint32(samples.size_bytes())) / sizeof(float);
    }

  private:
    SDL_AudioDeviceID _device = 0;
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
    return Shared().input != nullptr;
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
