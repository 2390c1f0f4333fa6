#pragma once

#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick::Player {

/// Whether another player can have gone the way that he tells of. Only he says where he is, and a changed
/// game would be beside each of its victims.
///
/// All that is known are the times at which the server got his words. They may have been held up for seconds
/// and then come together. Who only runs is always believed, however bad his network and those of others are.
class PlayerPace {
  public:
    /// His life begins, at a moment of the server's time, in seconds.
    void Begin(const Vector3& place, double time);
    /// He is there now. False when nobody gets there so fast; then he is judged anew from there.
    bool GoTo(const Vector3& place, double time);

  private:
    Vector3 _place;
    double _time = 0;
    float _left = 0;  // metres that he may go at once
};

}  // namespace Vornhelm::Tarnwick::Player
