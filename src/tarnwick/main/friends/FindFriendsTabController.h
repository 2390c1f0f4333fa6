#pragma once

#include "engine/canvas/Button.h"
#include "engine/canvas/TextInput.h"
#include "tarnwick/main/friends/PlayerPagesController.h"

namespace Vornhelm::Tarnwick::Main::Friends {

/// The page on which players find each other, by name or id.
class FindFriendsTabController : public PlayerPagesController<FindFriendsTabController> {
    REFLECTED(FindFriendsTabController, PlayerPagesController<FindFriendsTabController>)

  public:
    void Init() override;

  protected:
    void OnOpen() override;
    Task<std::vector<UserRef>> GetPlayers(int page, int pageSize) override;
    int PageSize() const override { return 10; }

  private:
    /// Searches anew; without a text the list is empty.
    void Reload();

    Ref<TextInput> _searchField;
    Ref<Button> _searchButton;
};

}  // namespace Vornhelm::Tarnwick::Main::Friends
