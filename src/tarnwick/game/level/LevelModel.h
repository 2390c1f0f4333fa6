#pragma once

#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick::Level {

/// Makes a level of its model, by the names that the nodes have there:
///
///   ColliderWood                     a surface (SurfaceType), as ground and once more as a target with its
///   tag SpawnZoneCt, WeaponBuyZoneCt     a zone of a team BombSiteA                        a bomb site
///   Occluder                         a box that hides what is behind it
///   Birds                            a box in which that is heard (AmbientType)
///   Level                            what is seen
///
/// All is there as soon as the scene is loaded. A name that means nothing is an error in the log.
class LevelModel : public Component {
    REFLECTED(LevelModel, Component)

  protected:
    void WhenCreated() override;

  private:
    void Equip(const Ref<SceneObject>& node) const;

    Ref<Transform> _ambience;  // takes the boxes of sounds
};

}  // namespace Vornhelm::Tarnwick::Level
