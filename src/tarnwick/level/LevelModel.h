#pragma once

#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick::Level {

/// Makes a level of its model, by the names that the nodes have there:
///
///   Level              what is seen
///   ColliderWood       a surface (SurfaceType): as ground, and once more as a target with its tag
///   Barrier            an invisible wall, for players and what falls, not for shots
///   SpawnZoneCt        where a team enters (Team)
///   WeaponBuyZoneCt    where it may buy
///   BombSiteA          where the bomb can be planted (BombSiteType)
///   Occluder           a box that hides what is behind it
///   Birds              a box in which that is heard (AmbientType)
///
/// All is there as soon as the scene is loaded. A name that means nothing is an error in the log.
class LevelModel : public Component {
    REFLECTED(LevelModel, Component)

  public:
    /// From the middle of a level, in metres: none reaches so far.
    static constexpr float Farthest = 1000;
    /// The height below which there is only the way down, for who has come over the edge of a level.
    static constexpr float Bottom = -50;

  protected:
    void WhenCreated() override;

  private:
    void Equip(const Ref<SceneObject>& node) const;

    Ref<Transform> _ambience;  // takes the boxes of sounds
};

}  // namespace Vornhelm::Tarnwick::Level
