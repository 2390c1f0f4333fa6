#pragma once

#include "engine/runtime/Bytes.h"
#include "tarnwick/inventory/InventoryItemId.h"

namespace Vornhelm::Tarnwick::Game {

/// The local player's identity in a match.
class PlayerAttributes {
  public:
    using InventoryItemId = Main::Inventory::InventoryItemId;

    PlayerAttributes(std::string uid, std::string name, Engine::Bytes avatar, InventoryItemId badgeId,
                     bool simulated)
        : _uid(std::move(uid)),
          _name(std::move(name)),
          _avatar(std::move(avatar)),
          _badgeId(badgeId),
          _simulated(simulated) {}
    /// Returns a random player for developers' scenes.
    static PlayerAttributes CreateTest(bool simulated);

    /// The id that players see.
    const std::string& Uid() const { return _uid; }
    const std::string& Name() const { return _name; }
    /// A JPEG or PNG of any size; empty if there is none.
    const Engine::Bytes& Avatar() const { return _avatar; }
    InventoryItemId BadgeId() const { return _badgeId; }
    /// Whether the player is simulated: the game plays for them.
    bool Simulated() const { return _simulated; }

  private:
    std::string _uid, _name;
    Engine::Bytes _avatar;
    InventoryItemId _badgeId;
    bool _simulated;
};

}  // namespace Vornhelm::Tarnwick::Game
