#include "tarnwick/backend/client/models/StatsStore.h"

#include <algorithm>

#include "protocol/backend/Statistics.pb.h"
#include "tarnwick/backend/rpc/RpcLog.h"

namespace Vornhelm::Brannic {

StatsStore::Stat& StatsStore::Find(const std::string& name, std::initializer_list<Kind> kinds) {
    const auto found = _stats.find(name);
    if (found == _stats.end()) throw StatsStoreException("there is no statistic '" + name + "'");
    if (std::ranges::find(kinds, found->second.kind) != kinds.end()) return found->second;
    std::string names;
    for (const Kind kind : kinds) {
        constexpr const char* kindNames[] = {"Int", "Float", "Avgrate"};
        names += (names.empty() ? "" : " or ") + std::string(kindNames[int(kind)]);
    }
    throw StatsStoreException("the statistic '" + name + "' is not of the kind " + names);
}

std::int32_t StatsStore::StatCount() const {
    std::lock_guard lock(_mutex);
    return std::int32_t(_stats.size());
}

std::int32_t StatsStore::GetInt(const std::string& name) const {
    std::lock_guard lock(_mutex);
    return Find(name, {Kind::Int}).intValue;
}

void StatsStore::SetInt(const std::string& name, std::int32_t value) {
    std::lock_guard lock(_mutex);
    Stat& stat = Find(name, {Kind::Int});
    stat.intValue = value;
    stat.isPending = true;
}

void StatsStore::IncrementStat(const std::string& name) {
    std::lock_guard lock(_mutex);
    Stat& stat = Find(name, {Kind::Int});
    ++stat.intValue;
    stat.isPending = true;
}

float StatsStore::GetFloat(const std::string& name) const {
    std::lock_guard lock(_mutex);
    return Find(name, {Kind::Float, Kind::Avgrate}).floatValue;
}

void StatsStore::SetFloat(const std::string& name, float value) {
    std::lock_guard lock(_mutex);
    Stat& stat = Find(name, {Kind::Float});
    stat.floatValue = value;
    stat.isPending = true;
}

void StatsStore::UpdateAvgRateStat(const std::string& name, float value, double duration) {
    std::lock_guard lock(_mutex);
    Stat& stat = Find(name, {Kind::Avgrate});
    const double present = stat.floatValue;
    const double window = stat.window;
    // Without a window, the average is the latest sample.
    stat.floatValue =
        window > 0 ? float(value * duration / window + (present - present * duration / window)) : value;
    stat.isPending = true;
}

// --- For the service ---

void StatsStore::Load(const Protobuf::PlayerStats& stats) {
    std::map<std::string, Stat> loaded;
    for (const Protobuf::Stat& stat : stats.stats()) {
        loaded[stat.name()] = {Kind(stat.stattype()), stat.intvalue(), stat.floatvalue(), stat.window()};
    }
    std::lock_guard lock(_mutex);
    for (const auto& [name, changed] : _stats) {
        if (!changed.isPending) continue;
        const auto stat = loaded.find(name);
        if (stat == loaded.end()) {
            // If it were kept, the backend would refuse to store any change: all are sent in one call.
            RpcSupport::RpcLog::Error("the backend no longer has the statistic '" + name +
                                      "': its change is dropped");
            continue;
        }
        stat->second.intValue = changed.intValue;
        stat->second.floatValue = changed.floatValue;
        stat->second.isPending = true;
    }
    _stats = std::move(loaded);
}

bool StatsStore::HasPendingChanges() const {
    std::lock_guard lock(_mutex);
    return std::ranges::any_of(_stats, [](const auto& entry) { return entry.second.isPending; });
}

std::vector<Protobuf::StatUpdate> StatsStore::GetPendingUpdates() const {
    std::lock_guard lock(_mutex);
    std::vector<Protobuf::StatUpdate> updates;
    for (const auto& [name, stat] : _stats) {
        if (!stat.isPending) continue;
        Protobuf::StatUpdate& update = updates.emplace_back();
        update.set_name(name);
        if (stat.kind == Kind::Int) {
            update.set_intdata(stat.intValue);
        } else {
            update.set_floatdata(stat.floatValue);
        }
    }
    return updates;
}

void StatsStore::ClearPendingUpdates(const std::vector<Protobuf::StatUpdate>& stored) {
    std::lock_guard lock(_mutex);
    for (const Protobuf::StatUpdate& update : stored) {
        const auto stat = _stats.find(update.name());
        if (stat == _stats.end()) continue;
        const bool isStored = stat->second.kind == Kind::Int ? stat->second.intValue == update.intdata()
                                                             : stat->second.floatValue == update.floatdata();
        if (isStored) stat->second.isPending = false;
    }
}

}  // namespace Vornhelm::Brannic
