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
    /// In the current language.
    virtual std::optional<std::string> Title() const = 0;
    /// Whether the action is currently available for that player.
    virtual bool IsAvailable(const RoomPlayer& player) const = 0;
    /// Ends when the action is done. Reports failures to the player.
    virtual Task<> Execute(RoomPlayer player) const = 0;
};

/// The list of player actions, one for each id, created on first use.
class PlayerActionMenuModel {
  public:
    /// Throws InvalidOperationError if the action was rejected because it has no title.
    static const IPlayerAction& Get(PlayerActionId id) { return All().Get(id); }
    /// Returns immediately.
    static void Execute(PlayerActionId id, const RoomPlayer& player) { Detach(Get(id).Execute(player)); }
    /// Returns all ids, in the enumeration's order.
    static const std::vector<PlayerActionId>& Ids();

    /// Actions without a title are rejected and logged.
    static void Register(std::unique_ptr<const IPlayerAction> action) { All().Add(std::move(action)); }

  private:
    static ActionList<IPlayerAction>& All();
};

}  // namespace Vornhelm::Tarnwick::Game::UI
