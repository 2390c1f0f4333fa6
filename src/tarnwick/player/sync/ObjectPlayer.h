#pragma once

#include "engine/scene/Clock.h"
#include "tarnwick/player/sync/TimedSnapshot.h"

namespace Vornhelm::Tarnwick::Networking {

/// Shows a networked object as it was a moment ago: it keeps the snapshots that arrive, runs a clock that
/// follows their sender's, and blends the two snapshots around that clock's time in each frame. Nothing is
/// guessed: when no snapshots come, the object stays as the last one left it. A network that loses some makes
/// it show the object a little later, so that it moves on evenly over the gaps.
template <class Snapshot>
class ObjectPlayer : public Component {
  public:
    using SnapshotRef = std::shared_ptr<Snapshot>;
    static constexpr size_t MostSnapshots = 100;

    /// A snapshot from before the last one means that the sender's clock has begun anew: all others are
    /// forgotten.
    void AddSnapshot(const SnapshotRef& snapshot) {
        if (!_snapshots.empty() && snapshot->Time < _snapshots.back()->Time) _snapshots.clear();
        if (_snapshots.empty()) {
            _toldTime = snapshot->Time;
        } else {
            NoteGap(_playTime - _snapshots.back()->Time);
        }
        _remoteTime = snapshot->Time;
        _arrivalTime = Clock::Time();
        _snapshots.push_back(snapshot);
        if (_snapshots.size() > MostSnapshots) _snapshots.erase(_snapshots.begin());
    }
    void Clear() {
        _snapshots.clear();
        _remoteTime = _playTime = 0;
    }

    /// Shows the object as it is at this moment. It happens by itself in each frame.
    void Refresh() { Play(_playTime); }
    /// Shows the object as it was at a time of its sender, less the delay. False when there is nothing to
    /// show yet.
    bool Play(float time) {
        const float shown = time - _delay;
        if (_snapshots.empty() || shown < _snapshots.front()->Time) return false;
        const auto next =
            std::ranges::upper_bound(_snapshots, shown, {}, [](const auto& s) { return s->Time; });
        const SnapshotRef a = *std::prev(next);
        if (next == _snapshots.end()) {
            PassUntil(a->Time);
            SetSnapshot(GetInterpolator().Interpolate(a, a, 1));
        } else {
            const SnapshotRef b = *next;
            PassUntil(b->Time);
            SetSnapshot(GetInterpolator().Interpolate(a, b, (shown - a->Time) / (b->Time - a->Time)));
        }
        return true;
    }

    /// The object goes before the last snapshots are shown.
    void PassRest() { PassUntil(_remoteTime + _delay); }

    /// How far behind its sender it is shown, in seconds: less than the time between two snapshots would make
    /// it jerk.
    float Delay() const { return _delay; }
    static constexpr float LeastDelay = 0.1f, MostDelay = 0.25f;

  protected:
    virtual Player::SnapshotInterpolator<Snapshot>& GetInterpolator() = 0;
    virtual void SetSnapshot(const SnapshotRef& snapshot) = 0;
    /// For each one that is never shown, as several came at once or a frame was long. What it tells of has
    /// happened all the same, and may stand in no other one.
    virtual void Pass(const SnapshotRef& snapshot) {}
    /// Nothing has come for so long that nobody knows what the object does now.
    bool IsSilent() const { return _playTime - _remoteTime > _clock.MaxDrift; }
    void EachFrame() override {
        UpdateClock();
        Refresh();
    }

  private:
    /// The snapshot of that time is shown next.
    void PassUntil(float time) {
        const float since = std::max(_toldTime, time - _clock.MaxDrift);  // what is older is over
        _toldTime = std::max(_toldTime, time);
        auto passed = std::ranges::upper_bound(_snapshots, since, {}, [](const auto& s) { return s->Time; });
        for (; passed != _snapshots.end() && (*passed)->Time < time; ++passed) Pass(*passed);
    }

    /// A snapshot has come when the last one was so old. Had it been shown by then, the object would have
    /// stood still.
    void NoteGap(float seconds) {
        if (seconds < _clock.MaxDrift) _neededDelay = std::clamp(seconds, _neededDelay, MostDelay);
    }
    void UpdateDelay(float frame) {
        constexpr float change = 0.1f, forgetting = 0.002f;  // seconds in a second
        _neededDelay = std::max(_neededDelay - forgetting * frame, LeastDelay);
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
            // A clock that is fast runs at half its speed for a while, never backwards.
            const float most = drift > 0 ? _clock.CorrectionRate * frame : frame / 2;
            _playTime += std::copysign(std::min(most, size - _clock.DeadBand), drift);
        }
    }

    std::vector<SnapshotRef> _snapshots;  // by time
    double _arrivalTime = -1;             // of the last one, on the own clock
    float _remoteTime = -1;               // of the last one, on its sender's clock
    float _playTime = -1;                 // where the sender's clock should be now
    float _toldTime = 0;                  // of the last one that was shown or passed
    float _delay = LeastDelay;
    float _neededDelay = LeastDelay;  // so that the last gaps would not have been seen
    Player::PlaybackClockSettings _clock;
};

}  // namespace Vornhelm::Tarnwick::Networking
