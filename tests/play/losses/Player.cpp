#include "Player.h"

#include <sys/stat.h>
#include <sys/wait.h>

#include <algorithm>
#include <csignal>
#include <utility>

#include "engine/runtime/Text.h"

namespace PlayTests {

namespace {

/// Pairs of what may be visible, and what to press when it is.
constexpr std::pair<const char*, const char*> Presses[] = {
    {"Advertisement", "Promotion/Panel/Skip"},
    {"Buttons: ", "Dialog/Panel/Buttons/Button"},
    {"GameModeDialog", "Modes/Defuse"},
    {"RegionSelectDialog", "RegionSelectDialog/Panel/Rows/Row"},
};

/// Returns the texts of all dialogs that wait for an answer.
std::vector<std::string> DialogTexts(const std::string& screen) {
    std::vector<std::string> texts;
    constexpr std::string_view label = "Text: Label \"";
    for (size_t at = 0; (at = screen.find("Buttons: ", at)) != std::string::npos; at++) {
        const size_t begin = screen.rfind(label, at) + label.size();
        texts.push_back(screen.substr(begin, screen.find('"', begin) - begin));
    }
    return texts;
}

}  // namespace

Player::Player(const std::string& program, const std::filesystem::path& assets, std::filesystem::path folder,
               const std::string& server, std::string team)
    : _folder(std::move(folder)), _team(std::move(team)) {
    create_directories(_folder / "data");
    const std::string pipe = _folder / "output";
    mkfifo(pipe.c_str(), 0600);
    const auto quoted = [](const std::string& text) { return " '" + text + "'"; };
    _game = popen(("echo $$ >" + quoted(_folder / "process") + "; exec" + quoted(program) +
                   " --headless --drive - --server " + server + " --assets" + quoted(assets) + " --data" +
                   quoted(_folder / "data") + " --record" + quoted(_folder / "record") + " >" + quoted(pipe) +
                   " 2>" + quoted(_folder / "journal"))
                      .c_str(),
                  "w");
    _output.open(pipe);
}

Player::~Player() {
    End();
}

void Player::Start(std::function<void(const Sight&)> onSight) {
    _onSight = std::move(onSight);
    _thread = std::thread([this] { Play(); });
}

std::string Player::End() {
    if (!_game) return "";
    _isEnding = true;
    if (_thread.joinable()) _thread.join();
    if (_wantsPicture) std::fputs(("picture " + (_folder / "picture.png").string() + "\n").c_str(), _game);
    std::fputs("errors\nquit\n", _game);
    std::fflush(_game);
    std::string errors, line;
    while (std::getline(_output, line)) errors += line + "\n";
    const int status = pclose(std::exchange(_game, nullptr));
    if (errors.empty() && status != 0) {
        errors = "ended with " + std::to_string(WIFEXITED(status) ? WEXITSTATUS(status) : 128 + status);
    }
    return errors;
}

void Player::SetAsleep(bool isAsleep) const {
    pid_t process = 0;
    std::ifstream(_folder / "process") >> process;
    if (process > 0) kill(process, isAsleep ? SIGSTOP : SIGCONT);
}

std::shared_ptr<const Player::Sight> Player::LastSight() const {
    const std::lock_guard lock(_mutex);
    return _sight;
}
std::vector<Player::Event> Player::Events() const {
    const std::lock_guard lock(_mutex);
    return _events;
}

void Player::Play() {
    std::string steps;
    while (!_isEnding && Look(steps)) {
        _onSight(*LastSight());
        steps = ChooseSteps();
    }
    if (!_isEnding) Note("has ended");
}

bool Player::Look(const std::string& steps) {
    // The output of the last step shows that everything has been printed.
    std::fputs((steps + "run 0.1\ntree\nframes\n").c_str(), _game);
    std::fflush(_game);
    std::string screen, line;
    while (std::getline(_output, line)) {
        if (line.find(" frames: half took") != std::string::npos) {
            ParseScreen(std::move(screen));
            return true;
        }
        screen += line + "\n";
    }
    return false;
}

void Player::ParseScreen(std::string screen) {
    Sight sight{.screen = std::move(screen), .room = LastSight()->room, .state = LastSight()->state};

    if (!_record.is_open()) _record.open(_folder / "record");
    _record.clear();
    for (std::string line; std::getline(_record, line);) {
        const auto words = Engine::Split(line, " ");  // ROOM round 1 state 30 since 12.3 | ...
        if (std::exchange(sight.room, words[0]) != words[0]) sight.state = 0;
        if (words.size() > 4 && words[3] == "state") sight.state = std::stoi(words[4]);
    }

    std::string place = InMenu;
    if (sight.Shows("ReconnectDialog")) {
        place = Returning;
    } else if (sight.Shows("GameManager")) {
        const bool isLoading = sight.Shows("LevelLoadingView") || !sight.Shows(" GameView");
        place = isLoading ? Loading
                          : Engine::Format("plays, state {0} of {1}", sight.state, sight.room.substr(0, 11));
    } else if (sight.Shows("SearchGameDialog")) {
        place = "searches";
    } else if (sight.Shows("SplashScreen")) {
        place = "waits for the menu";
    }
    sight.isInMatch = place.starts_with("plays");
    sight.isInMenu = place == InMenu;
    const std::vector<std::string> texts = DialogTexts(sight.screen);
    sight.isOutside = sight.isInMenu || (!texts.empty() && !sight.Shows("GameManager"));
    {
        const std::lock_guard lock(_mutex);
        _sight = std::make_shared<Sight>(std::move(sight));
    }
    Note(place);
    const auto before = std::exchange(_dialogs, texts);
    for (const std::string& text : texts) {
        if (std::ranges::find(before, text) == before.end()) Note(IsTold + text);
    }
}

void Player::Note(const std::string& what) {
    const std::chrono::duration<double> time = std::chrono::steady_clock::now() - _start;
    const std::lock_guard lock(_mutex);
    const bool isKnown = std::any_of(_events.end() - std::min<long>(2, long(_events.size())), _events.end(),
                                     [&](const Event& event) { return event.what == what; });
    if (!isKnown) _events.push_back({time.count(), what});
}

std::string Player::ChooseSteps() {
    std::string steps;
    const auto press = [&](const std::string& name) { steps += "tap \"" + name + "\"\n"; };
    const auto last = LastSight();
    const Sight& sight = *last;
    for (const auto& [seen, pressed] : Presses) {
        if (sight.Shows(seen)) press(pressed);
    }
    if (signsIn && sight.Shows("WelcomeController")) press("Safe/Play");
    if (searches && sight.Shows("PlayButton")) press("PlayButton");
    if (choosesTeam && sight.Shows("TeamSelectView")) {
        press(_team + "/Side");
        press(_team + "/Side/Select");
    }
    if (sight.Shows("NextLevelVotingView") && _votedIn != sight.room) {
        press("Voting/Levels/Content/Level");
        _votedIn = sight.room;
    }
    if (leaves && sight.isInMatch) {
        press("PauseButton");
        press("Leave match");
    }
    return steps;
}

}  // namespace PlayTests
