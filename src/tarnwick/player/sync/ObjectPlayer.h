#pragma once

#include "engine/scene/Clock.h"
#include "tarnwick/player/sync/TimedSnapshot.h"

namespace Vornhelm::Tarnwick::Networking {

/// Shows a networked object as it was a moment ago. It keeps the snapshots that arrive, and runs a clock that
/// follows the sender's. In each frame, it interpolates between the two snapshots around that clock's time
/// minus a delay. Nothing is extrapolated: when no snapshots arrive, the object stays as the last one left
/// it. If the network loses some, the delay grows, so that the object moves smoothly across the gaps.
template <class Snapshot>
class ObjectPlayer : public Component {
  public:
    using SnapshotRef = std::shared_ptr<Snapshot>;
    static constexpr size_t MaxSnapshots = 100;

    /// A snapshot that is older than the last one means that the sender's clock has restarted: all others are
    /// discarded.
    void AddSnapshot(const SnapshotRef& snapshot) {
        if (!_snapshots.empty() && snapshot->Time < _snapshots.back()->Time) _snapshots.clear();
        if (_snapshots.empty()) {
            _reportedTime = snapshot->Time;
        } else {
            RaiseNeededDelay(_playTime - _snapshots.back()->Time);
        }
        _remoteTime = snapshot->Time;
        _arrivalTime = Clock::Time();
        _snapshots.push_back(snapshot);
        if (_snapshots.size() > MaxSnapshots) _snapshots.erase(_snapshots.begin());
    }
    void Clear() {
        _snapshots.clear();
        _remoteTime = _playTime = 0;
    }

    /// Plays the clock's current time. Called automatically in each frame.
    void Refresh() { Play(_playTime); }
    /// Shows the object as it was at `time` on the sender's clock, minus the delay. Returns false if there is
    /// nothing to show yet.
    bool Play(float time) {
        const float shown = time - _delay;
        if (_snapshots.empty() || shown < _snapshots.front()->Time) return false;
        const auto next =
            std::ranges::upper_bound(_snapshots, shown, {}, [](const auto& s) { return s->Time; });
        const SnapshotRef a = *std::prev(next);
        if (next == _snapshots.end()) {
            ReportSkippedUntil(a->Time);
            SetSnapshot(GetInterpolator().Interpolate(a, a, 1));
        } else {
            const SnapshotRef b = *next;
            ReportSkippedUntil(b->Time);
            SetSnapshot(GetInterpolator().Interpolate(a, b, (shown - a->Time) / (b->Time - a->Time)));
        }
        return true;
    }

    /// Passes on the last snapshots, for an object that is removed before they are shown.
    void ReportUnshown() { ReportSkippedUntil(_remoteTime + _delay); }

    /// How far behind its sender the object is shown, in seconds. If this were less than the time between two
    /// snapshots, the object would jerk.
    float Delay() const { return _delay; }
    static constexpr float MinDelay = 0.1f, MaxDelay = 0.25f;

  protected:
    virtual Player::SnapshotInterpolator<Snapshot>& GetInterpolator() = 0;
    virtual void SetSnapshot(const SnapshotRef& snapshot) = 0;
    /// Called for recent snapshots that are never shown, for example because a frame was long. Their events
    /// have happened all the same, and may not be in any other snapshot.
    virtual void OnSnapshotSkipped(const SnapshotRef& snapshot) {}
    /// Whether nothing has arrived for so long that the object's current state is unknown.
    bool IsStale() const { return _playTime - _remoteTime > _clock.MaxDrift; }
    void EachFrame() override {
        UpdateClock();
        Refresh();
    }

  private:
    /// Passes on the skipped snapshots from before `time`.
    void ReportSkippedUntil(float time) {
        const float since = std::max(_reportedTime, time - _clock.MaxDrift);  // older ones no longer matter
        _reportedTime = std::max(_reportedTime, time);
        auto passed = std::ranges::upper_bound(_snapshots, since, {}, [](const auto& s) { return s->Time; });
        for (; passed != _snapshots.end() && (*passed)->Time < time; ++passed) OnSnapshotSkipped(*passed);
    }

    /// Called when a snapshot arrives `seconds` after the last one's time. With a shorter delay, the object
    /// would have stopped in between.
    void RaiseNeededDelay(float seconds) {
        if (seconds < _clock.MaxDrift) _neededDelay = std::clamp(seconds, _neededDelay, MaxDelay);
    }
    void UpdateDelay(float frame) {
        constexpr float change = 0.1f, forgetting = 0.002f;  // seconds per second
        _neededDelay = std::max(_neededDelay - forgetting * frame, MinDelay);
        _delay += std::clamp(_neededDelay - _delay, -change * frame, change * frame);
    }

    void UpdateClock() {
        const float frame = Clock::FrameTime();
        UpdateDelay(frame);
        _playTime += frame;
        const float target = _remoteTime + float(Clock::Time() - _arrivalTime);
        const float drift = target - _playTime, size = std::abs(drift);
        if (size > _clock.MaxDrift) {
            _playTime = target;
        } else if (size > _clock.DeadBand) {
            // A clock that is ahead is slowed down, by half at most, instead of running backwards.
            const float most = drift > 0 ? _clock.CorrectionRate * frame : frame / 2;
            _playTime += std::copysign(std::min(most, size - _clock.DeadBand), drift);
        }
    }

    std::vector<SnapshotRef> _snapshots;  // by time
    double _arrivalTime = -1;             // of the last one, on the local clock
    float _remoteTime = -1;               // of the last one, on its sender's clock
    float _playTime = -1;                 // where the sender's clock should be now
    float _reportedTime = 0;              // of the last one that was shown or skipped
    float _delay = MinDelay;
    float _neededDelay = MinDelay;  // would have hidden the last gaps
    Player::PlaybackClockSettings _clock;
};

}  // namespace Vornhelm::Tarnwick::Networking
