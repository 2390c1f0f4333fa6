#include "tarnwick/game/MatchLooks.h"

#include "engine/drawing/DrawingSystem.h"
#include "engine/input/Input.h"
#include "engine/scene/Clock.h"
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

constexpr float Stillness = 1;  // seconds without a touch before a look is prepared
constexpr int RestFrames = 12;  // between two of them, so that the menu still moves

bool IsInput(Vector2 lastMouse) {
    return !Input::Touches().empty() || Input::IsHeld(MouseButton::Left) || Input::MouseWheel() != 0 ||
           Input::MousePosition() != lastMouse || Input::HasTextFocus();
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

Routine MatchLooks::PrepareRoutine() {
    World& world = World::Current();
    if (!world.IsDrawn()) co_return;
    Vector2 mouse = Input::MousePosition();
    float lastInput = Clock::Time();
    for (const Look& look : Looks) {
        const int forms = look.blending < Blending::Additive ? 2 : 1;  // light and marks hang on no bones
        for (int form = 0; form < forms; form++) {
            for (int rest = RestFrames; rest > 0 || Clock::Time() - lastInput < Stillness; rest--) {
                co_yield Wait::Frame();
                if (IsInput(mouse)) lastInput = Clock::Time();
                mouse = Input::MousePosition();
            }
            SceneRenderer* const renderer = world.System<DrawingSystem>().GetSceneRenderer();
            if (!renderer) co_return;
            renderer->PrepareLook(*MakeMaterial(look), form == 1);
        }
    }
}

}  // namespace Vornhelm::Tarnwick::Game
