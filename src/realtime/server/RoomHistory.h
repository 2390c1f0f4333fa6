#pragma once

#include <map>
#include <vector>

#include "engine/runtime/Bytes.h"

namespace Realtime {

/// The part of a room's history that late joiners need: the instantiations and buffered calls of existing
/// objects.
class RoomHistory {
  public:
    struct Entry {
        std::int32_t view;
        std::int32_t sender;
        bool isCall;  // otherwise it is the instantiation
        Engine::Bytes event;
    };

    /// Adds an event under its number. Throws ViolationError if the sender's entries take up too much space.
    void Add(std::uint32_t number, Entry entry);
    /// By event number.
    const std::map<std::uint32_t, Entry>& Entries() const { return _entries; }
    /// Returns the numbers of the view's entries; none if there is no such view.
    std::vector<std::uint32_t> NumbersOf(std::int32_t view) const;

    bool HasView(std::int32_t view) const { return _views.contains(view); }
    /// `owner` is 0 for the room's own views.
    std::vector<std::int32_t> ViewsOf(std::int32_t owner) const;
    /// Whether former players have left too much behind: room objects outlive the masters who created them.
    /// If so, no new room objects are allowed.
    bool IsFullOfFormerPlayers() const;

    void RemoveView(std::int32_t view);
    void RemoveCalls(std::int32_t view);
    /// Returns false if this is not a call, or is already gone.
    bool RemoveCall(std::uint32_t number);
    /// Keeps a player's buffered calls after they have left. If everything that former players have left
    /// takes up too much space, their oldest calls are removed.
    void KeepCallsOf(std::int32_t formerPlayer);

  private:
    void Remove(std::uint32_t number);

    std::map<std::uint32_t, Entry> _entries;
    std::map<std::int32_t, std::vector<std::uint32_t>> _views;  // the numbers of each view's entries
    std::map<std::int32_t, size_t> _bytes;                      // by sender
};

}  // namespace Realtime
