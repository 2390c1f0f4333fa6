#pragma once

#include <map>
#include <vector>

#include "engine/runtime/Bytes.h"

namespace Realtime {

/// What who joins late needs of a room's past: the instantiations and buffered calls of living objects.
class RoomPast {
  public:
    struct Entry {
        std::int32_t view;
        std::int32_t sender;
        bool isCall;  // or the instantiation
        Engine::Bytes event;
    };

    /// By the event's number. ViolationError when it is too much for the sender.
    void Add(std::uint32_t number, Entry entry);
    /// By number.
    const std::map<std::uint32_t, Entry>& Entries() const { return _entries; }
    /// The numbers of its entries; none when there is no such view.
    std::vector<std::uint32_t> NumbersOf(std::int32_t view) const;

    bool HasView(std::int32_t view) const { return _views.contains(view); }
    /// 0 stands for the room itself.
    std::vector<std::int32_t> ViewsOf(std::int32_t owner) const;
    /// Objects of the room outlive the masters who have made them. Beyond this there are no new ones.
    bool IsFullOfFormerPlayers() const;

    void RemoveView(std::int32_t view);
    void RemoveCalls(std::int32_t view);
    /// False when it is none, or gone.
    bool RemoveCall(std::uint32_t number);
    /// A player's buffered calls outlive his departure. Of very many, the oldest go.
    void KeepCallsOf(std::int32_t formerPlayer);

  private:
    void Remove(std::uint32_t number);

    std::map<std::uint32_t, Entry> _entries;
    std::map<std::int32_t, std::vector<std::uint32_t>> _views;  // the numbers of each view's entries
    std::map<std::int32_t, size_t> _bytes;                      // by sender
};

}  // namespace Realtime
