#pragma once

#include <filesystem>

#include "servers/store/Change.h"

namespace Servers {

class Store;

/// All other accounts have higher IDs.
constexpr AccountId LastBuiltInPlayer = 10'000'000;

/// Adds players who exist from the start, so that nobody finds an empty world.
void AddBuiltInPlayers(Store& store, const std::filesystem::path& pictures);

/// Gives a new player their first items, money, friends and messages.
void FillNewAccount(Store& store, AccountId account);

}  // namespace Servers
