#pragma once

#include <memory>
#include <vector>

#include "tarnwick/core/Log.h"

namespace Vornhelm::Tarnwick {

/// All actions on one type of thing, such as friends or items: one action of each kind.
///
/// An action has a Kind (or Id), and a Title in the current language.
template <class Action>
class ActionList {
  public:
    /// Creates a list with one action of each of these types. It lives as long as the process.
    template <class... Types>
    static ActionList& Make() {
        auto& list = *new ActionList;
        (list.Add(std::make_unique<const Types>()), ...);
        return list;
    }

    /// Adds an action. One without a title is rejected, and logged.
    void Add(std::unique_ptr<const Action> action) {
        if (action->Title().value_or("").empty()) {
            Log::Of<Action>().Error(Format("the action {0} has no title", KindOf(*action)));
        } else {
            _actions.push_back(std::move(action));
        }
    }

    /// Returns the first action of that kind. Throws InvalidOperationError if there is none.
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
