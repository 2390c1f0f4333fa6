#pragma once

#include <algorithm>
#include <vector>

#include "engine/scene/Clock.h"
#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick {

/// Lines that disappear some time after they were shown, oldest first. If all are in use, the oldest one is
/// reused. The list has to live as long as its owner.
template <class T>
class TimedList {
  public:
    /// The copies become siblings of the original. The owner runs the routine that hides them after
    /// `lifetime` seconds.
    TimedList(int capacity, const Ref<T>& original, float lifetime, const Ref<Component>& owner)
        : _lifetime(lifetime), _owner(owner) {
        if (!original) throw ArgumentNullError("a list needs a line to copy");
        if (!owner) throw ArgumentNullError("a list needs an owner");
        for (int i = 0; i < capacity; i++) {
            const Ref<T> view = Copy(original, original->GetTransform()->Parent());
            Hide(view);
            _entries.push_back({view});
        }
        Hide(original);
    }
    virtual ~TimedList() = default;
    TimedList(const TimedList&) = delete;
    TimedList& operator=(const TimedList&) = delete;

    /// Shows another line, and returns it for the caller to fill.
    Ref<T> Add() {
        Entry& entry = TakeEntry();
        Show(entry.view);
        entry.time = Clock::Time();
        const Ref<T> view = entry.view;
        // A routine ends silently when its owner is deactivated.
        if (!_isRunning || !_expiry) _expiry = _owner->StartRoutine(ExpiryRoutine());
        return view;
    }

    /// Raised when the last line has disappeared.
    Event<>& Emptied() { return _emptied; }

  protected:
    virtual bool IsShown(const Ref<T>& view) { return view->GetObject()->IsActiveSelf(); }
    virtual void Show(const Ref<T>& view) { view->GetObject()->SetActive(true); }
    virtual void Hide(const Ref<T>& view) { view->GetObject()->SetActive(false); }

  private:
    /// Visible entries come first, beginning with the oldest, as on the screen.
    struct Entry {
        Ref<T> view;
        double time = 0;  // when it was last shown
    };

    Entry& TakeEntry() {
        for (Entry& entry : _entries) {
            if (!IsShown(entry.view)) return entry;
        }
        return RecycleOldest();
    }
    Entry& RecycleOldest() {
        std::rotate(_entries.begin(), _entries.begin() + 1, _entries.end());
        Hide(_entries.back().view);
        _entries.back().view->GetTransform()->SetAsLastSibling();
        return _entries.back();
    }

    Routine ExpiryRoutine() {
        _isRunning = true;
        while (true) {
            const auto age = [this] { return Clock::Time() - _entries.front().time; };
            while (IsShown(_entries.front().view) && age() > _lifetime) RecycleOldest();
            if (!IsShown(_entries.front().view)) break;
            co_yield Wait::Seconds(_lifetime - age());
        }
        _isRunning = false;
        _emptied.Raise();
    }

    std::vector<Entry> _entries;
    float _lifetime;
    bool _isRunning = false;
    RoutineHandle _expiry;
    Ref<Component> _owner;
    Event<> _emptied;
};

}  // namespace Vornhelm::Tarnwick
