#include "tarnwick/game/MatchShaders.h"

#include <chrono>
#include <memory>

#include "engine/drawing/SceneRenderer.h"
#include "engine/runtime/Journal.h"
#include "engine/runtime/ThreadPool.h"
#include "engine/scene/World.h"
#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick::Game {

namespace {

struct Look {
    Shading shading;
    Blending blending;
    float gloss = 0;
    bool isDoubleSided = false;
};

/// Each look once, the most common ones first. A test compares them with the assets.
constexpr Look Looks[] = {
    {Shading::Lit, Blending::Opaque},           // levels and characters
    {Shading::Lit, Blending::Opaque, 0.5f},     // weapons
    {Shading::Unlit, Blending::Opaque},         // other players' weapons
    {Shading::Lit, Blending::Transparent},      // glass, prints, bullet holes
    {Shading::Unlit, Blending::Transparent},    // smoke
    {Shading::Unlit, Blending::Additive},       // flashes and lamps
    {Shading::Unlit, Blending::Multiply},       // shadows under characters
    {Shading::Rim, Blending::Transparent},      // players with spawn protection
    {Shading::Lit, Blending::Cutout, 0, true},  // grates
};

AssetRef<Material> MakeMaterial(const Look& look) {
    constexpr int side = 64;  // with mipmaps, like all surfaces
    const auto texture = MakeAsset<Texture>(side, side);
    texture->SetRepeats(true);
    const auto material = MakeAsset<Material>(texture, look.shading, look.blending);
    material->SetGloss(look.gloss);
    material->SetDoubleSided(look.isDoubleSided);
    return material;
}

}  // namespace

MatchShaders::~MatchShaders() {
    _isEnding = true;
    if (_work.valid()) _work.wait();  // drivers do not expect the process to exit during this work
}

void MatchShaders::Prepare() {
    GraphicsDevice* const device = GraphicsDevice::Current();
    if (!device || !_world.IsDrawn() || _work.valid()) return;
    const auto work = std::make_shared<std::packaged_task<void()>>([this, kind = device->GetKind()] {
        Guard("preparing the looks of a match", [&] {
            GraphicsDevice unseen(kind);
            SceneRenderer renderer(unseen);
            PrepareAll(renderer, _isEnding);
        });
    });
    _work = work->get_future();
    ThreadPool::Queue([work] { (*work)(); });
}

bool MatchShaders::AreReady() const {
    return !_work.valid() || _work.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
}

void MatchShaders::PrepareAll(SceneRenderer& renderer, const std::atomic<bool>& isEnding) {
    for (const Look& look : Looks) {
        if (isEnding) return;
        renderer.PrepareMaterial(*MakeMaterial(look));
    }
    renderer.PrepareSky();
}

}  // namespace Vornhelm::Tarnwick::Game
