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

/// Somebody who plays in a process of his own. He looks at the screen ten times a second and presses what one
/// presses there, whatever comes: so he finds back into a match by himself, if the game lets him.
class Player {
  public:
    /// What he has seen last.
    struct Sight {
        std::string screen;      // all that is shown, as the script's step `tree` prints it
        std::string room;        // of his match, which he may have lost
        int state = 0;           // of the match; see StateIds
        bool isInMatch = false;  // and can play
        bool isInMenu = false;   // and can do something there
        bool isOutside = false;  // the same, or a dialog says why not

        bool Shows(std::string_view part) const { return screen.find(part) != std::string::npos; }
    };
    /// What he went through, in order.
    struct Event {
        double time;  // seconds since the player began
        std::string what;
    };

    static constexpr const char *InMenu = "is in the menu", *Loading = "loads a match",
                                *Returning = "is coming back", *IsTold = "is told: ";

    /// The folder gets his data, his journal and what he holds of his matches.
    Player(const std::string& program, const std::filesystem::path& assets, std::filesystem::path folder,
           const std::string& server, std::string side);
    ~Player();
    Player(const Player&) = delete;

    // What he may do by now
    std::atomic<bool> signsIn = true, searches = false, choosesSide = false, leaves = false;

    /// From now on he plays. The handler hears what he sees before he does anything about it, on his thread.
    void Start(std::function<void(const Sight&)> onSight);
    /// Ends the game, and says how it ended: nothing when all was well.
    std::string End();

    std::shared_ptr<const Sight> LastSight() const;
    std::vector<Event> Events() const;
    void Note(const std::string& what);
    /// Nothing of his game runs meanwhile.
    void SetAsleep(bool isAsleep) const;
    /// Of what he sees, into his folder.
    void TakePicture() { _wantsPicture = true; }

    std::string Name() const { return _folder.filename(); }
    const std::string& Side() const { return _side; }
    const std::filesystem::path& Folder() const { return _folder; }

  private:
    void Play();
    /// False when the game has ended.
    bool Look(const std::string& steps);
    void Understand(std::string screen);
    std::string ChooseSteps();

    const std::filesystem::path _folder;
    const std::string _side;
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
