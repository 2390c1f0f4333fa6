#pragma once

#include <exception>
#include <string>

namespace Vornhelm::Tarnwick {

/// Tells players why they could not enter a room.
class ErrorMessages {
  public:
    /// Shows nothing for a cancelled operation.
    static void ShowException(const std::exception_ptr& error);
    /// Returns the same text, for callers who show it themselves.
    static std::string MessageFor(const std::exception_ptr& error);
};

}  // namespace Vornhelm::Tarnwick
