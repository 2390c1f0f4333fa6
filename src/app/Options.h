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

/// Different for each user of this machine.
std::string OwnAddress();

/// What the program was started with. Help() lists all of it.
struct Options {
    bool showsHelp = false;
    bool isHeadless = false;
    /// The script that plays the game; "-" is the standard input.
    std::optional<std::string> script;
    int width = 0, height = 0;  // 0: as large as fits
    std::string scene = "Welcome";
    /// By the name of its table; empty: the player's own, and English for scripts.
    std::string language;
    std::filesystem::path assets, data;
    /// Where matches are written down, for comparisons.
    std::filesystem::path record;

    /// What decides wherever the game or its services leave something to chance.
    std::uint64_t seed = std::random_device()();

    /// Only serves, in place of playing.
    bool isService = false;
    bool endsUnused = false;
    /// Where the services are, or listen. Once it is said, the game starts none by itself. They keep accounts
    /// in the folder of who starts them, so each user of this machine has his own.
    std::string server = OwnAddress();
    bool hasServer = false;
    /// PEM files, which the services need for players on other machines.
    std::filesystem::path certificate, key;
    /// The services only tell players why they do not serve them.
    bool isClosed = false, wantsNewerGames = false;

    /// OptionError names the word that it does not understand.
    static Options Parse(const std::vector<std::string>& words);
    static std::string Help();
};

}  // namespace App
