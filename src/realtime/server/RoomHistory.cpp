#include "realtime/server/RoomHistory.h"

#include "realtime/Limits.h"
#include "realtime/server/ViolationError.h"

namespace Realtime {
namespace {

/// The limit for one player, and for the calls of all who have left: the answer to a new player must arrive
/// within a few seconds.
constexpr size_t MaxBytes = 128 << 10;
constexpr std::int32_t FormerPlayers = -1;  // the sender of everything that former players have left behind
constexpr size_t MaxFormerBytes = 1 << 20;

}  // namespace

void RoomHistory::Add(std::uint32_t number, Entry entry) {
    _views[entry.view].push_back(number);
    size_t& size = _bytes[entry.sender];
    size += entry.event.size();
    _entries[number] = std::move(entry);
    if (size > MaxBytes) throw ViolationError("too much data to keep for late joiners");
}

std::vector<std::uint32_t> RoomHistory::NumbersOf(std::int32_t view) const {
    const auto found = _views.find(view);
    return found == _views.end() ? std::vector<std::uint32_t>() : found->second;
}

std::vector<std::int32_t> RoomHistory::ViewsOf(std::int32_t owner) const {
    std::vector<std::int32_t> views;
    const auto end = _views.lower_bound((owner + 1) * MaxViewIds);
    for (auto view = _views.lower_bound(owner * MaxViewIds); view != end; ++view)
        views.push_back(view->first);
    return views;
}

bool RoomHistory::IsFullOfFormerPlayers() const {
    const auto former = _bytes.find(FormerPlayers);
    return former != _bytes.end() && former->second >= MaxFormerBytes;
}

void RoomHistory::Remove(std::uint32_t number) {
    const auto entry = _entries.find(number);
    _bytes[entry->second.sender] -= entry->second.event.size();
    _entries.erase(entry);
}

void RoomHistory::RemoveView(std::int32_t view) {
    for (const std::uint32_t number : NumbersOf(view)) Remove(number);
    _views.erase(view);
}

void RoomHistory::RemoveCalls(std::int32_t view) {
    for (const std::uint32_t number : NumbersOf(view)) RemoveCall(number);
}

bool RoomHistory::RemoveCall(std::uint32_t number) {
    const auto entry = _entries.find(number);
    if (entry == _entries.end() || !entry->second.isCall) return false;
    std::erase(_views.at(entry->second.view), number);
    Remove(number);
    return true;
}

void RoomHistory::KeepCallsOf(std::int32_t formerPlayer) {
    const auto left = _bytes.extract(formerPlayer);
    if (left.empty()) return;
    size_t& size = _bytes[FormerPlayers];
    size += left.mapped();
    for (auto& [number, entry] : _entries) {
        if (entry.sender == formerPlayer) entry.sender = FormerPlayers;
    }
    for (auto next = _entries.begin(); size > MaxBytes && next != _entries.end();) {
        const auto& [number, entry] = *next++;
        if (entry.sender == FormerPlayers) RemoveCall(number);
    }
}

}  // namespace Realtime
