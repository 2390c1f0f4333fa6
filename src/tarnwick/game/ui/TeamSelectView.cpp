#include "tarnwick/game/ui/TeamSelectView.h"

namespace Vornhelm::Tarnwick::Game::UI::TeamSelect {

FIELDS(TeamSelectView)

void TeamSelectView::Bind(const Ref<GameController>& controller) {}
void TeamSelectView::SetBackground(const AssetRef<Texture>& picture) {}
void TeamSelectView::Show() {}
const std::vector<std::string>& TeamSelectView::PropertyKeys() const {
    static const std::vector<std::string> keys;
    return keys;
}
void TeamSelectView::RefreshAll() {}
void TeamSelectView::OnPlayerPropertiesChanged(const RoomPlayer& player, const Realtime::Table& changes) {}

}  // namespace Vornhelm::Tarnwick::Game::UI::TeamSelect
