#pragma once

#include <functional>
#include <iosfwd>
#include <map>
#include <string>
#include <vector>

#include "engine/drawing/Picture.h"
#include "engine/math/Vector2.h"
#include "engine/runtime/Error.h"
#include "engine/script/ScriptSound.h"

namespace Engine {

/// A step of a script that could not be done; the message says why.
class ScriptError : public ErrorKind<ScriptError> {
    using ErrorKind::ErrorKind;
};

/// Plays a game by a script, the way a player does: it touches what is seen and reads what is written.
///
///     wait NAME [seconds]      until an object is shown; 90 s at most if nothing is said
///     gone NAME                until no such object is shown any more
///     press NAME               touches its centre, where nothing may cover it
///     tap NAME                 the same with the first one that a finger can reach at this moment; does
///                              nothing when there is none
///     click NAME               the same as press with the mouse; not while that looks around
///     type NAME text           the same as press, then types the text
///     write text               types it into the field that has the focus already
///     hold NAME                puts a finger on its centre, which stays there
///     drag NAME X Y            moves that finger by so many pixels, right and up, within ten frames;
///                              without one, a finger comes for this drag alone
///     release NAME             lifts that finger
///     mouse X Y                moves the mouse by so many pixels, right and up
///     key NAME down|up         a key as in Key.h, or MouseLeft, MouseRight, MouseMiddle
///     touch ID began|moved|ended|cancelled X Y     pixels from the bottom left
///     run SECONDS              lets the game go on
///     read NAME                prints the text that it shows
///     see NAME text            until it shows that text, or begins like it: "00:4*"
///     await FILE [lines]       until another program has written so many lines to that file, or one; 300 s
///                              at most
///     speak FILE               the microphone hears that sound file, again and again
///     hear FILE SECONDS        prints whether the loudspeaker gives that sound within so much time: heard,
///                              or not heard. Only without a window
///     sounds [NAME]            prints which sounds have begun since the last such step, or those of that
///                              name ("Guns/*"), with their parameters and where they come from, in whole
///                              metres
///     listen NAME              until such a sound begins, or has begun since the last `sounds`
///     errors                   prints the errors so far, and forgets them
///     frames                   prints how long frames have taken since the last such step
///     tree                     prints the tree of what is shown
///     picture FILE             writes what a player would see as PNG
///     quit                     ends the game, and the script
///
/// NAME is an object's name, or a path that ends with it: "Shop/Buy". One with spaces stands in quotes. In a
/// list, where places are chance, an object is known by what it says: "List/[Ann]/Invite", "Items/[Case*]".
/// Of several objects the first one that is shown is meant. `gone`, `press`, `click`, `type`, `hold`, `drag`,
/// `read`, `see` and `listen` wait 90 s at most. What is touched may be anything on a canvas that answers to
/// fingers, or a TouchZone. Empty lines and those that begin with # are skipped.
///
/// A frame can be long on a busy machine: what is shown for less than some seconds may never be seen.
class ScriptDriver {
  public:
    /// What the program does for the script.
    struct Program {
        /// Runs the next frame; false when the game has ended.
        std::function<bool()> runFrame;
        std::function<Picture()> takePicture;
        /// Milliseconds that each frame has taken since it was last asked, without the wait for the display.
        std::function<std::vector<float>()> takeFrameTimes = [] { return std::vector<float>(); };
    };
    ScriptDriver(Program program, std::ostream& output);

    /// Runs all steps. ScriptError when one fails, with the line and the tree of what is shown; also at the
    /// end when errors were recorded that no step has read.
    void Run(std::istream& script);

  private:
    struct Steps;  // one operation for each
    struct Finger {
        int id;
        Vector2 position;
    };

    void RunStep(const std::string& line);
    void RunFrames(int count);
    /// Runs frames until the condition holds; false when it does not within so many seconds of play.
    bool RunUntil(float seconds, const std::function<bool()>& condition);

    /// Waits until a finger can touch the object, or the mouse can press it; returns where.
    Vector2 FindPlace(const std::string& name, bool isDrag, bool withMouse);
    /// Puts a finger there.
    void Hold(const std::string& name, bool isDrag = false);
    void Release(const std::string& name);
    void Press(const std::string& name);

    Program _program;
    std::ostream& _output;
    ScriptEars _ears;
    std::map<std::string, Finger> _fingers;  // by the names of what they hold
    int _lastFinger = 1000;                  // no finger of a player has so high a number
    bool _hasEnded = false;
};

/// What is shown at this moment, one object a line.
std::string DescribeShown();

}  // namespace Engine
