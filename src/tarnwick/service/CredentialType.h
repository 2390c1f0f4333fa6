#pragma once

#include <cstdint>

#include "engine/runtime/Enum.h"

namespace Vornhelm::Tarnwick {

/// The kind of account with which the player signs in. Stored and shown by name.
enum class CredentialType : std::int32_t { None, Google, Facebook, GameCenter, Token };
ENUM_NAMES(CredentialType, None, Google, Facebook, GameCenter, Token)

}  // namespace Vornhelm::Tarnwick
