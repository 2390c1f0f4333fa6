#pragma once

#include "tarnwick/core/Log.h"
#include "tarnwick/main/friends/FriendsPagingScrollView.h"
#include "tarnwick/ui/TabController.h"

namespace Vornhelm::Tarnwick::Main::Friends {

/// The base of the pages that list players from the service: `class BlockedTabController : public
/// PlayerPagesController<BlockedTabController>`. Each subclass defines which players it lists.
template <class T>
class PlayerPagesController : public TabController<T>,
                              public PageSource<UserRef>,
                              public FriendActionListener {
    using Base = TabController<T>;
    REFLECTED_TEMPLATE(PlayerPagesController, Base, _scrollView)

  public:
    void Init() override {
        Base::Init();
        _scrollView->SetSource(Ref<PageSource<UserRef>>(this), PageSize());
        _scrollView->SetActionListener(Ref<FriendActionListener>(this));
    }

    // --- For the list and its actions ---

    /// Answers with 0, because the service does not report the number of players.
    void GetCount(Action<int> counted, Failed) override { counted(0); }
    void GetPage(int page, int pageSize, Action<const std::vector<UserRef>&> loaded, Failed failed) override {
        Detach(this->Answer(GetPlayers(page, pageSize), std::move(loaded), std::move(failed), Log::Of<T>()));
    }
    /// Updates the player's row after an action.
    void OnActionExecuted(FriendActionKind, const UserRef& user) override { _scrollView->RefreshItem(user); }

  protected:
    virtual Task<std::vector<UserRef>> GetPlayers(int page, int pageSize) = 0;
    virtual int PageSize() const { return 20; }

    const Ref<FriendsPagingScrollView>& List() const { return _scrollView; }

    void OnClose() override { _scrollView->StopLoading(); }

  private:
    Ref<FriendsPagingScrollView> _scrollView;
};

}  // namespace Vornhelm::Tarnwick::Main::Friends
