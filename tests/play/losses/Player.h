#pragma once

#include <atomic>
#include <chrono>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <functional>
#include <memory>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

namespace PlayTests {

/// Plays the game in a process of its own. Looks at the screen every few frames and presses whatever a player
/// would press there. So it finds its own way back into a match, if the game allows it.
class Player {
  public:
    /// What the player has last seen.
    struct Sight {
        std::string screen;      // all that is shown, as printed by the script step `tree`
        std::string room;        // of the player's match, which may be lost by now
        int state = 0;           // of the match; see StateIds
        bool isInMatch = false;  // and can play
        bool isInMenu = false;   // and can do something in it
        bool isOutside = false;  // in the menu, or sees a dialog outside a match

        bool Shows(std::string_view part) const { return screen.find(part) != std::string::npos; }
    };
    /// Something that happened to the player.
    struct Event {
        double time;  // seconds since the player started
        std::string what;
    };

    static constexpr const char *InMenu = "is in the menu", *Loading = "loads a match",
                                *Returning = "is coming back", *IsTold = "is told: ";

    /// The folder receives the player's data, journal and record of the matches.
    Player(const std::string& program, const std::filesystem::path& assets, std::filesystem::path folder,
           const std::string& server, std::string team);
    ~Player();
    Player(const Player&) = delete;

    // What the player may do at the moment
    std::atomic<bool> signsIn = true, searches = false, choosesTeam = false, leaves = false;

    /// Starts to play. The handler receives what the player sees before the player reacts to it, on the
    /// player's thread.
    void Start(std::function<void(const Sight&)> onSight);
    /// Ends the game. Returns its errors, or nothing if all went well.
    std::string End();

    std::shared_ptr<const Sight> LastSight() const;
    std::vector<Event> Events() const;
    void Note(const std::string& what);
    /// Stops the whole process of the game, or lets it continue.
    void SetAsleep(bool isAsleep) const;
    /// Makes End() save a picture of the screen in the player's folder.
    void TakePicture() { _wantsPicture = true; }

    std::string Name() const { return _folder.filename(); }
    const std::string& Team() const { return _team; }
    const std::filesystem::path& Folder() const { return _folder; }

  private:
    void Play();
    /// Performs the steps and looks at the screen. Returns false if the game has ended.
    bool Look(const std::string& steps);
    void ParseScreen(std::string screen);
    std::string ChooseSteps();

    const std::filesystem::path _folder;
    const std::string _team;
    const std::chrono::steady_clock::time_point _start = std::chrono::steady_clock::now();
    std::FILE* _game = nullptr;  // takes steps
    std::ifstream _output, _record;
    std::string _votedIn;               // the room
    std::vector<std::string> _dialogs;  // that are open
    std::function<void(const Sight&)> _onSight;
    std::atomic<bool> _isEnding = false, _wantsPicture = false;
    std::thread _thread;

    mutable std::mutex _mutex;
    std::shared_ptr<const Sight> _sight = std::make_shared<Sight>();
    std::vector<Event> _events;
};

}  // namespace PlayTests
