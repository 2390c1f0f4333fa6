#pragma once

#include <filesystem>

#include "servers/store/Change.h"

namespace Servers {

class Store;

/// All other accounts have higher ids.
constexpr AccountId LastBuiltInPlayer = 10'000'000;

/// Players who are there from the start, so that nobody finds an empty world.
void AddBuiltInPlayers(Store& store, const std::filesystem::path& pictures);

/// What a new player owns, and who waits for him.
void FillNewAccount(Store& store, AccountId account);

}  // namespace Servers
