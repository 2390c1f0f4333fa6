#pragma once

#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick::Level {

/// Turns a model into a level, by the names of its nodes:
///
///   Level              the visible geometry
///   ColliderWood       a surface (SurfaceType): solid, with a tagged copy for shots and footsteps
///   Barrier            an invisible wall for players and falling objects, but not for shots
///   SpawnZoneCt        where a team spawns (Team)
///   WeaponBuyZoneCt    where a team can buy weapons (Team)
///   BombSiteA          where the bomb can be planted (BombSiteType)
///   Occluder           a box that hides what is behind it
///   Birds              a box in which this sound is heard (AmbientType)
///
/// Everything exists as soon as the scene is loaded. Unknown names are logged as errors.
class LevelModel : public Component {
    REFLECTED(LevelModel, Component)

  public:
    /// A distance from the middle of a level, in metres, that no level reaches.
    static constexpr float MaxRadius = 1000;
    /// Players who fall below this height, in metres, die.
    static constexpr float KillHeight = -50;

  protected:
    void WhenCreated() override;

  private:
    void SetUpNode(const Ref<SceneObject>& node) const;

    Ref<Transform> _ambience;  // parent of the boxes for sounds
};

}  // namespace Vornhelm::Tarnwick::Level
