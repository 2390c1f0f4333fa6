#pragma once

#include <map>
#include <mutex>
#include <string>

#include "servers/store/Change.h"

namespace Servers {

/// Who is connected to the player service, and in which lobby and match.
class Presence {
  public:
    struct State {
        bool isOnline = false;
        std::string lobby;  // id; empty if in none
        std::string match;  // region%room; empty if in none

        bool operator==(const State&) const = default;
    };

    State Get(AccountId account) const {
        std::lock_guard lock(_mutex);
        const auto state = _states.find(account);
        return state == _states.end() ? State() : state->second;
    }
    void Set(AccountId account, const State& state) {
        std::lock_guard lock(_mutex);
        if (state == State()) {
            _states.erase(account);  // otherwise all accounts that have ever connected would be kept
        } else {
            _states[account] = state;
        }
    }

  private:
    mutable std::mutex _mutex;
    std::map<AccountId, State> _states;
};

}  // namespace Servers
