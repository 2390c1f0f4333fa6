#pragma once

#include <vector>

#include "engine/canvas/Label.h"
#include "tarnwick/main/friends/actions/FriendActions.h"

namespace Vornhelm::Tarnwick::Main::Friends {

/// Offers the first action in its list that is possible with a player, and hides if there is none.
class FriendActionButton : public Component {
    REFLECTED(FriendActionButton, Component)

  public:
    /// Chooses the action. A later tap performs it, whatever has changed since.
    void SetUser(const UserRef& user);
    /// Sets who is notified when the action is done, or null for nobody.
    void SetListener(const Ref<FriendActionListener>& listener) { _listener = listener; }

  protected:
    void WhenCreated() override;

  private:
    void SetAction(const FriendAction* action);
    void OnClick();

    std::vector<FriendActionKind> _ids;
    /// Shown for players with the relationship _conditionStatus or, if _isConditionTrue is false, for all
    /// others.
    Ref<SceneObject> _conditionObject;
    Brannic::RelationshipStatus _conditionStatus = {};
    bool _isConditionTrue = false;

    UserRef _user;
    const FriendAction* _action = nullptr;  // lives as long as the process
    Ref<Label> _label;
    Ref<FriendActionListener> _listener;
};

}  // namespace Vornhelm::Tarnwick::Main::Friends
