#pragma once

#include <string>
#include <vector>

namespace Engine {

/// What the game asks of the program that runs it. All of it is recorded besides, for tests.
class Application {
  public:
    /// Shows a page in the player's browser. ArgumentError for anything but an http or https address.
    static void OpenAddress(const std::string& address);
    static const std::vector<std::string>& OpenedAddresses();
    /// Without, addresses are only recorded.
    static void SetHasBrowser(bool hasBrowser);

    /// The program ends after this frame.
    static void Quit();
    static bool IsQuitting();
};

}  // namespace Engine
