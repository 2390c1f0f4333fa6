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

/// Thrown when a script fails. The message contains the reason.
class ScriptError : public ErrorKind<ScriptError> {
    using ErrorKind::ErrorKind;
};

/// Plays a game from a script, like a player: it touches what is visible and reads what is written.
///
///     wait NAME [seconds]      waits until an object is shown, 90 s at most unless specified
///     gone NAME                waits until no such object is shown any more
///     press NAME               touches its centre, which nothing may cover
///     tap NAME                 like press, but with the first such object that a finger can reach right now;
///                              does nothing if there is none
///     click NAME               like press, but with the mouse; waits while it is used to look around
///     type NAME text           like press, then types the text
///     write text               types the text into the field that already has the focus
///     hold NAME                puts a finger on its centre and leaves it there
///     drag NAME X Y            moves that finger by this many pixels, right and up, within ten frames; if
///                              there is none, a finger goes down just for this drag
///     release NAME             lifts that finger
///     mouse X Y                moves the mouse by this many pixels, right and up
///     key KEY down|up          a key from Key.h, or MouseLeft, MouseRight, MouseMiddle
///     touch ID began|moved|ended|cancelled X Y     in pixels from the bottom left
///     run SECONDS              lets the game continue for this long
///     read NAME                prints the text that it shows
///     see NAME text            waits until it shows this text; 00:4* matches any text that begins with 00:4
///     await FILE [lines]       waits until another program has written this many lines to the file, or one
///                              line if there is no number; 300 s at most
///     speak FILE               makes the microphone hear this sound file, again and again
///     hear FILE SECONDS        prints whether the loudspeaker plays this sound within this time: heard, or
///                              not heard. Only without a window
///     sounds [SOUND]           prints the sounds that have started since the last such step, or only those
///                              with this name (Guns/*), with their parameters and their positions in
///                              whole metres
///     listen SOUND             waits until such a sound has started since the last `sounds`
///     errors                   prints the errors so far and clears them
///     frames                   prints how long frames have taken since the last such step
///     tree                     prints the tree of what is shown
///     picture FILE             saves a PNG of what a player would see
///     quit                     ends the game and the script
///
/// NAME is an object's name, or a path that ends with it: "Shop/Buy". Names with spaces need quotes. In a
/// list whose order varies, an object can be identified by its text: "List/[Ann]/Invite", "Items/[Case*]". If
/// several objects match, the first one that is shown is used. `gone`, `press`, `click`, `type`, `hold`,
/// `drag`, `read`, `see` and `listen` wait 90 s at most. Anything on a canvas that reacts to touches can be
/// touched, and so can a TouchZone. Empty lines and those that begin with # are skipped.
///
/// On a busy machine, frames can take long: what is shown for less than a few seconds may be missed.
class ScriptDriver {
  public:
    /// What the program provides to the script.
    struct Program {
        /// Runs the next frame. Returns false if the game has ended.
        std::function<bool()> runFrame;
        std::function<Picture()> takePicture;
        /// Returns the milliseconds that each frame has taken since the last call. With a window, this
        /// includes the wait for the display.
        std::function<std::vector<float>()> takeFrameTimes = [] { return std::vector<float>(); };
    };
    ScriptDriver(Program program, std::ostream& output);

    /// Runs all steps. Throws ScriptError, with the line and the tree of what is shown, if a step fails, and
    /// at the end if errors were recorded that no step has read.
    void Run(std::istream& script);

  private:
    struct Steps;  // one function for each
    struct Finger {
        int id;
        Vector2 position;
    };

    void RunStep(const std::string& line);
    void RunFrames(int count);
    /// Runs frames until the condition holds. Returns false if it does not within this many seconds of game
    /// time.
    bool RunUntil(float seconds, const std::function<bool()>& condition);

    /// Waits until a finger can touch the object, or the mouse can press it. Returns the position.
    Vector2 AwaitTouchPoint(const std::string& name, bool isDrag, bool withMouse);
    /// Puts a finger on the object.
    void Hold(const std::string& name, bool isDrag = false);
    void Release(const std::string& name);
    void Press(const std::string& name);

    Program _program;
    std::ostream& _output;
    ScriptEars _ears;
    std::map<std::string, Finger> _fingers;  // by the name of the object that they hold
    int _lastFinger = 1000;                  // higher than the id of any player's finger
    bool _hasEnded = false;
};

/// Describes what is currently shown, one object per line.
std::string DescribeShown();

}  // namespace Engine
