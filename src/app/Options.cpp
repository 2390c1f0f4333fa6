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
        throw OptionError("--size needs something like 1280x720, not " + value);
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
        {"--headless", "", "plays without a window; a script then plays as fast as it can",
         [](Options& o, const std::string&) { o.isHeadless = true; }},
        {"--drive", "FILE", "lets a script play; - reads it from the standard input",
         [](Options& o, const std::string& value) { o.script = value; }},
        {"--size", "WxH", "the window's size, or the picture's without one", SetSize},
        {"--scene", "NAME", "starts with another scene",
         [](Options& o, const std::string& value) { o.scene = value; }},
        {"--language", "NAME", "shows its texts in that language: Spanish",
         [](Options& o, const std::string& value) { o.language = value; }},
        {"--data", "FOLDER", "where settings and account are kept",
         [](Options& o, const std::string& value) { o.data = value; }},
        {"--assets", "FOLDER", "where scenes, models and sounds lie",
         [](Options& o, const std::string& value) { o.assets = value; }},
        {"--record", "FILE", "writes down what this game holds of its matches",
         [](Options& o, const std::string& value) { o.record = value; }},
        {"--seed", "NUMBER", "lets chance decide the same as the last time", SetSeed},
        {"--server", "ADDRESS", "plays with the services of another machine",
         [](Options& o, const std::string& value) {
             o.server = value;
             o.hasServer = true;
         }},
        {"--services", "", "runs the services alone; --server says at which address of this machine",
         [](Options& o, const std::string&) { o.isService = true; }},
        {"--while-used", "", "ends them a minute after their last player",
         [](Options& o, const std::string&) { o.endsUnused = true; }},
        {"--certificate", "FILE", "proves who they are to players on other machines",
         [](Options& o, const std::string& value) { o.certificate = value; }},
        {"--key", "FILE", "the certificate's key",
         [](Options& o, const std::string& value) { o.key = value; }},
        {"--closed", "", "tells players that the services are closed for maintenance",
         [](Options& o, const std::string&) { o.isClosed = true; }},
        {"--outdated", "", "tells players that they need a newer game",
         [](Options& o, const std::string&) { o.wantsNewerGames = true; }},
        {"--help", "", "shows this", [](Options& o, const std::string&) { o.showsHelp = true; }},
    };
    return options;
}

}  // namespace

std::string OwnAddress() {
    const unsigned user = getuid();
    return Engine::Format("127.{0}.{1}.1", user / 256 % 256, user % 256);
}

Options Options::Parse(const std::vector<std::string>& words) {
    Options options;
    for (size_t i = 0; i < words.size(); i++) {
        const Option* found = nullptr;
        for (const Option& option : All()) {
            if (option.name == words[i]) found = &option;
        }
        if (!found) throw OptionError("unknown option " + words[i] + "; --help lists them");
        const bool hasValue = !found->value.empty();
        if (hasValue && ++i == words.size()) throw OptionError(found->name + " needs " + found->value);
        found->apply(options, hasValue ? words[i] : "");
    }
    return options;
}

std::string Options::Help() {
    std::string text = "Tarnwick, a shooter for many players.\n\n";
    for (const Option& option : All()) {
        std::string line = "  " + option.name + " " + option.value;
        line.resize(std::max<size_t>(line.size(), 22), ' ');
        text += line + option.help + "\n";
    }
    return text;
}

}  // namespace App
