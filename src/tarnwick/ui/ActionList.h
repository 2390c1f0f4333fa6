#pragma once

#include <memory>
#include <vector>

#include "tarnwick/core/Log.h"

namespace Vornhelm::Tarnwick {

/// All that can be done with things of one sort, as with friends or items: one action for each kind.
///
/// An action has a Kind (or Id) and a Title, in the language of the moment.
template <class Action>
class ActionList {
  public:
    /// With one action of each of these types. It lives as long as the process.
    template <class... Types>
    static ActionList& Make() {
        auto& list = *new ActionList;
        (list.Add(std::make_unique<const Types>()), ...);
        return list;
    }

    /// One without a title is refused and logged.
    void Add(std::unique_ptr<const Action> action) {
        if (action->Title().value_or("").empty()) {
            Log::Of<Action>().Error(Format("the action {0} has no title", KindOf(*action)));
        } else {
            _actions.push_back(std::move(action));
        }
    }

    /// The first one of that kind. InvalidOperationError when there is none.
    template <class Kind>
    const Action& Get(Kind kind) const {
        for (const auto& action : _actions) {
            if (KindOf(*action) == kind) return *action;
        }
        throw InvalidOperationError(Format("there is no action {0}", kind));
    }

  private:
    static auto KindOf(const Action& action) {
        if constexpr (requires { action.Kind(); }) {
            return action.Kind();
        } else {
            return action.Id();
        }
    }

    std::vector<std::unique_ptr<const Action>> _actions;
};

}  // namespace Vornhelm::Tarnwick
