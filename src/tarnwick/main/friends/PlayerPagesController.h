#pragma once

#include "tarnwick/core/Log.h"
#include "tarnwick/main/friends/FriendsPagingScrollView.h"
#include "tarnwick/ui/TabController.h"

namespace Vornhelm::Tarnwick::Main::Friends {

/// What the pages have in common that list players of the service: `class BlockedTabController : public
/// PlayerPagesController<BlockedTabController>`. Each says which players.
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

    // --- For the list ---

    /// The service does not say how many there are.
    void GetCount(Action<int> counted, Failed) override { counted(0); }
    void GetPage(int page, int pageSize, Action<const std::vector<UserRef>&> loaded, Failed failed) override {
        Detach(this->Answer(GetPlayers(page, pageSize), std::move(loaded), std::move(failed), Log::Of<T>()));
    }
    /// Shows what the action has changed in the player's record.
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
