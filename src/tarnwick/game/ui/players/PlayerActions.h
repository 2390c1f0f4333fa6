#pragma once

#include "tarnwick/core/Engine.h"
#include "tarnwick/room/RoomPlayer.h"
#include "tarnwick/ui/ActionList.h"

namespace Vornhelm::Tarnwick::Game::UI {

/// What the local player can do with another one during a match.
enum class PlayerActionId : int32_t { Mute, Unmute, AddFriend, SendMessage };
ENUM_NAMES(PlayerActionId, Mute, Unmute, AddFriend, SendMessage)

class IPlayerAction {
  public:
    virtual ~IPlayerAction() = default;
    virtual PlayerActionId Id() const = 0;
    /// In the language of the moment.
    virtual std::optional<std::string> Title() const = 0;
    /// Whether it is offered for that player now.
    virtual bool IsAvailable(const RoomPlayer& player) const = 0;
    /// Ends when it is done. It tells the player of failures.
    virtual Task<> Execute(RoomPlayer player) const = 0;
};

/// All of these actions, one for each id, made at first use.
class PlayerActionMenuModel {
  public:
    /// InvalidOperationError when there is none, for it had no title.
    static const IPlayerAction& Get(PlayerActionId id) { return All().Get(id); }
    /// Returns at once.
    static void Execute(PlayerActionId id, const RoomPlayer& player) { Detach(Get(id).Execute(player)); }
    /// Every id there is, in their order.
    static const std::vector<PlayerActionId>& Ids();

    /// An action without a title is refused and logged.
    static void Register(std::unique_ptr<const IPlayerAction> action) { All().Add(std::move(action)); }

  private:
    static ActionList<IPlayerAction>& All();
};

}  // namespace Vornhelm::Tarnwick::Game::UI
