#include "tarnwick/game/MatchLooks.h"

#include "engine/drawing/DrawingSystem.h"
#include "engine/drawing/GraphicsDevice.h"
#include "engine/input/Input.h"
#include "engine/scene/World.h"
#include "tarnwick/core/Engine.h"
#include "tarnwick/game/search/RoomClient.h"

namespace Vornhelm::Tarnwick::Game {

namespace {

struct Look {
    Shading shading;
    Blending blending;
    float gloss = 0;
    bool isDoubleSided = false;
};

/// Each kind once; a test compares them with the assets. What most of a match looks like comes first.
constexpr Look Looks[] = {
    {Shading::Lit, Blending::Opaque},           // levels and soldiers
    {Shading::Lit, Blending::Opaque, 0.5f},     // weapons
    {Shading::Unlit, Blending::Opaque},         // weapons in others' hands
    {Shading::Lit, Blending::Transparent},      // glass, prints, bullet holes
    {Shading::Unlit, Blending::Transparent},    // smoke
    {Shading::Unlit, Blending::Additive},       // flashes and lamps
    {Shading::Unlit, Blending::Multiply},       // shadows at the feet
    {Shading::Rim, Blending::Transparent},      // who cannot be hurt yet
    {Shading::Lit, Blending::Cutout, 0, true},  // grates
};

/// Frames before each of them, so that the menu still answers.
constexpr int RestFrames = 4;

/// Nobody notices that a frame takes long: nothing moves, or the player waits anyway.
bool HasTime() {
    const GraphicsDevice* const device = GraphicsDevice::Current();
    const bool isTouched = !Input::Touches().empty() || Input::HasTextFocus();
    return !device || (device->StandsStill() && !isTouched) || RoomClient::IsActive();
}

Routine RestRoutine(bool isInMenu) {
    for (int rest = isInMenu ? RestFrames : 1; rest > 0; rest--) {
        co_yield Wait::Frame();
        if (isInMenu && !HasTime()) rest = RestFrames + 1;
    }
}

AssetRef<Material> MakeMaterial(const Look& look) {
    constexpr int side = 64;  // with smaller sizes, as all surfaces have them
    const auto texture = MakeAsset<Texture>(side, side);
    texture->SetRepeats(true);
    const auto material = MakeAsset<Material>(texture, look.shading, look.blending);
    material->SetGloss(look.gloss);
    material->SetDoubleSided(look.isDoubleSided);
    return material;
}

}  // namespace

Routine MatchLooks::PrepareRoutine(bool isInMenu) {
    World& world = World::Current();
    if (!world.IsDrawn()) co_return;
    for (const Look& look : Looks) {
        const AssetRef<Material> material = MakeMaterial(look);
        for (const bool isSkinned : {false, true}) {
            if (isSkinned && !SceneRenderer::MayHangOnBones(*material)) continue;
            co_yield RestRoutine(isInMenu);
            SceneRenderer* const renderer = world.System<DrawingSystem>().GetSceneRenderer();
            if (!renderer) co_return;
            renderer->PrepareLook(*material, isSkinned);
        }
    }
    co_yield RestRoutine(isInMenu);
    SceneRenderer* const renderer = world.System<DrawingSystem>().GetSceneRenderer();
    if (renderer) renderer->PrepareSky();
}

}  // namespace Vornhelm::Tarnwick::Game
