#pragma once

#include "engine/canvas/Button.h"
#include "engine/canvas/TextInput.h"
#include "tarnwick/main/friends/PlayerPagesController.h"

namespace Vornhelm::Tarnwick::Main::Friends {

/// The page for finding other players by name or id.
class FindFriendsTabController : public PlayerPagesController<FindFriendsTabController> {
    REFLECTED(FindFriendsTabController, PlayerPagesController<FindFriendsTabController>)

  public:
    void Init() override;

  protected:
    void OnOpen() override;
    Task<std::vector<UserRef>> GetPlayers(int page, int pageSize) override;
    int PageSize() const override { return 10; }

  private:
    /// Starts a new search. Without a search text, the list is empty.
    void Reload();

    Ref<TextInput> _searchField;
    Ref<Button> _searchButton;
};

}  // namespace Vornhelm::Tarnwick::Main::Friends
