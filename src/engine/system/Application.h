#pragma once

#include <string>
#include <vector>

namespace Engine {

/// What the game can ask of the program that runs it. Opened addresses are also recorded, for tests.
class Application {
  public:
    /// Shows a page in the player's browser. Throws ArgumentError unless it is an http or https address.
    static void OpenAddress(const std::string& address);
    static const std::vector<std::string>& OpenedAddresses();
    /// Without a browser, addresses are only recorded.
    static void SetHasBrowser(bool hasBrowser);

    /// Ends the program after this frame.
    static void Quit();
    static bool IsQuitting();
};

}  // namespace Engine
