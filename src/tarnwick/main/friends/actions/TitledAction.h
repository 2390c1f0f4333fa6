#pragma once

#include "tarnwick/main/friends/actions/FriendAction.h"
#include "tarnwick/ui/LocalizationTerms.h"

namespace Vornhelm::Tarnwick::Main::Friends {

/// An action whose kind and localised title are template arguments.
template <FriendActionKind kind, LocalizationTerms::Text (*title)()>
class TitledAction : public FriendAction {
  public:
    FriendActionKind Kind() const override { return kind; }
    std::optional<std::string> Title() const override { return title(); }
};

}  // namespace Vornhelm::Tarnwick::Main::Friends
