#pragma once

#include <exception>
#include <string>

namespace Vornhelm::Tarnwick {

/// Tells the player why he is not in the room that he wanted.
class ErrorMessages {
  public:
    /// Nothing for a cancelled operation.
    static void ShowException(const std::exception_ptr& error);
    /// The same text for who shows it himself.
    static std::string MessageFor(const std::exception_ptr& error);
};

}  // namespace Vornhelm::Tarnwick
