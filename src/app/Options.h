#pragma once

#include <filesystem>
#include <optional>
#include <random>
#include <string>
#include <vector>

#include "engine/runtime/Error.h"

namespace App {

class OptionError : public Engine::ErrorKind<OptionError, Engine::ArgumentError> {
    using ErrorKind::ErrorKind;
};

/// Returns a local address derived from the user's id, so that users of one machine rarely share it.
std::string OwnAddress();

/// The command-line options. Help() lists them all.
struct Options {
    bool showsHelp = false;
    bool isHeadless = false;
    /// The script that plays the game; "-" stands for standard input.
    std::optional<std::string> script;
    int width = 0, height = 0;  // 0: the default size
    std::string scene = "Welcome";
    /// The name of the language's table. If empty: the player's own language, or English if that has no table
    /// or the game has no window.
    std::string language;
    std::filesystem::path assets, data;
    /// The file to which matches are logged, to compare clients.
    std::filesystem::path record;

    /// Seeds the random decisions of this process: of the game or, with `isService`, of the services.
    std::uint64_t seed = std::random_device()();

    /// Runs only the services, without the game.
    bool isService = false;
    bool stopsWhenUnused = false;
    /// Where the services are, or where they listen. If the option is given, the game starts none itself.
    /// Services keep their accounts in the folder of the user who starts them, so each user of this machine
    /// has their own services.
    std::string server = OwnAddress();
    bool hasServer = false;
    /// PEM files, which the services need for players on other machines.
    std::filesystem::path certificate, key;
    /// The services turn all players away and only tell them why.
    bool isClosed = false, wantsNewerGames = false;

    /// Throws an OptionError that names the argument at fault.
    static Options Parse(const std::vector<std::string>& arguments);
    static std::string Help();
};

}  // namespace App
