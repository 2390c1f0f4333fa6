#pragma once

#include <vector>

#include "engine/canvas/Label.h"
#include "tarnwick/main/friends/actions/FriendActions.h"

namespace Vornhelm::Tarnwick::Main::Friends {

/// Offers the first action of its list that can be done with a player. Without any it hides.
class FriendActionButton : public Component {
    REFLECTED(FriendActionButton, Component)

  public:
    /// Chooses the action; a tap does it later, whatever has changed by then.
    void SetUser(const UserRef& user);
    /// Who is told when it is done; may be empty.
    void SetListener(const Ref<FriendActionListener>& listener) { _listener = listener; }

  protected:
    void WhenCreated() override;

  private:
    void SetAction(const FriendAction* action);
    void OnClick();

    std::vector<FriendActionKind> _ids;
    /// Seen while the player's relationship is _conditionStatus (or is not, when _isConditionTrue is off).
    Ref<SceneObject> _conditionObject;
    Brannic::RelationshipStatus _conditionStatus = {};
    bool _isConditionTrue = false;

    UserRef _user;
    const FriendAction* _action = nullptr;  // lives as long as the process
    Ref<Label> _label;
    Ref<FriendActionListener> _listener;
};

}  // namespace Vornhelm::Tarnwick::Main::Friends
