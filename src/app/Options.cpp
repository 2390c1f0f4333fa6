#include "app/Options.h"

#include <unistd.h>

#include <functional>

#include "engine/runtime/Text.h"

namespace App {
namespace {

struct Option {
    std::string name, value, help;
    std::function<void(Options&, const std::string& value)> apply;
};

void SetSize(Options& options, const std::string& value) {
    const std::vector<std::string> sides = Engine::Split(value, "x");
    const auto width = Engine::TryParse<int>(sides[0]);
    const auto height = Engine::TryParse<int>(sides.back());
    if (sides.size() != 2 || !width || !height || *width < 1 || *height < 1 || *width > 16384 ||
        *height > 16384) {
        throw OptionError("--size needs a value like 1280x720, not " + value);
    }
    options.width = *width;
    options.height = *height;
}

void SetSeed(Options& options, const std::string& value) {
    const auto seed = Engine::TryParse<int>(value);
    if (!seed) throw OptionError("--seed needs a number, not " + value);
    options.seed = std::uint64_t(*seed);
}

const std::vector<Option>& All() {
    static const std::vector<Option>& options = *new std::vector<Option>{
        {"--headless", "", "run without a window; scripts then run as fast as possible",
         [](Options& o, const std::string&) { o.isHeadless = true; }},
        {"--drive", "FILE", "let a script play the game; - reads it from standard input",
         [](Options& o, const std::string& value) { o.script = value; }},
        {"--size", "WxH", "size of the window, or of pictures with --headless", SetSize},
        {"--scene", "NAME", "start in this scene",
         [](Options& o, const std::string& value) { o.scene = value; }},
        {"--language", "NAME", "language of the game's texts, such as Spanish",
         [](Options& o, const std::string& value) { o.language = value; }},
        {"--data", "FOLDER", "where to keep the settings and the account",
         [](Options& o, const std::string& value) { o.data = value; }},
        {"--assets", "FOLDER", "where to find scenes, models and sounds",
         [](Options& o, const std::string& value) { o.assets = value; }},
        {"--record", "FILE", "log the state of each match as this game sees it",
         [](Options& o, const std::string& value) { o.record = value; }},
        {"--seed", "NUMBER", "random seed, to repeat the random decisions of an earlier run", SetSeed},
        {"--server", "ADDRESS", "use the services on another machine",
         [](Options& o, const std::string& value) {
             o.server = value;
             o.hasServer = true;
         }},
        {"--services", "", "run only the services; --server sets the address to listen on",
         [](Options& o, const std::string&) { o.isService = true; }},
        {"--while-used", "", "stop the services a minute after the last player has left",
         [](Options& o, const std::string&) { o.stopsWhenUnused = true; }},
        {"--certificate", "FILE", "certificate that identifies the services to players elsewhere",
         [](Options& o, const std::string& value) { o.certificate = value; }},
        {"--key", "FILE", "the certificate's private key",
         [](Options& o, const std::string& value) { o.key = value; }},
        {"--closed", "", "tell players that the services are closed for maintenance",
         [](Options& o, const std::string&) { o.isClosed = true; }},
        {"--outdated", "", "tell players that they need a newer version of the game",
         [](Options& o, const std::string&) { o.wantsNewerGames = true; }},
        {"--help", "", "show this help", [](Options& o, const std::string&) { o.showsHelp = true; }},
    };
    return options;
}

}  // namespace

std::string OwnAddress() {
    const unsigned user = getuid();
    return Engine::Format("127.{0}.{1}.1", user / 256 % 256, user % 256);
}

Options Options::Parse(const std::vector<std::string>& arguments) {
    Options options;
    for (size_t i = 0; i < arguments.size(); i++) {
        const Option* found = nullptr;
        for (const Option& option : All()) {
            if (option.name == arguments[i]) found = &option;
        }
        if (!found) throw OptionError("unknown option " + arguments[i] + "; see --help");
        const bool hasValue = !found->value.empty();
        if (hasValue && ++i == arguments.size()) throw OptionError(found->name + " needs " + found->value);
        found->apply(options, hasValue ? arguments[i] : "");
    }
    return options;
}

std::string Options::Help() {
    std::string text = "Tarnwick, a multiplayer shooter.\n\n";
    for (const Option& option : All()) {
        std::string line = "  " + option.name + " " + option.value;
        line.resize(std::max<size_t>(line.size(), 22), ' ');
        text += line + option.help + "\n";
    }
    return text;
}

}  // namespace App
