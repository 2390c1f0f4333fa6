#pragma once

#include "engine/canvas/Button.h"
#include "engine/canvas/TextInput.h"
#include "tarnwick/main/friends/FriendsScrollView.h"
#include "tarnwick/ui/TabController.h"

namespace Vornhelm::Tarnwick::Main::Friends {

/// The page of the player's friends. It follows them while it is open.
class FriendsTabController : public TabController<FriendsTabController> {
    REFLECTED(FriendsTabController, TabController<FriendsTabController>)

  public:
    void Init() override;

  protected:
    void OnOpen() override;
    void OnClose() override;

  private:
    /// From the top, with what the search field says now.
    void Reload();
    void OnFriendChanged(const UserRef& user);
    std::vector<UserRef> BuildList() const;
    void UpdateCounter();

    /// Its text is a format: friends online, all friends, the word for "online".
    Ref<Label> _inGameText;
    Ref<FriendsScrollView> _friendsScrollView;
    Ref<TextInput> _searchField;
    Ref<Button> _searchButton;

    std::string _counterFormat;
};

}  // namespace Vornhelm::Tarnwick::Main::Friends
