#pragma once

#include <exception>

namespace Vornhelm::Tarnwick {

/// Tells the player in a dialog why he is not in the room that he wanted.
class ErrorMessages {
  public:
    /// Nothing for a cancelled operation.
    static void ShowException(const std::exception_ptr& error);
};

}  // namespace Vornhelm::Tarnwick
