#pragma once

#include "engine/runtime/RateLimit.h"
#include "tarnwick/account/SplashScreen.h"
#include "tarnwick/main/Advertisement.h"
#include "tarnwick/main/NotificationView.h"
#include "tarnwick/main/clan/ClanController.h"
#include "tarnwick/main/friends/FriendsController.h"
#include "tarnwick/main/inventory/InventoryController.h"
#include "tarnwick/main/lobby/LobbyInviteDialog.h"
#include "tarnwick/main/messages/MessagesController.h"
#include "tarnwick/main/play/PlayController.h"
#include "tarnwick/main/profile/ProfileController.h"
#include "tarnwick/main/sidebar/Sidebar.h"
#include "tarnwick/service/ServiceScreens.h"
#include "tarnwick/settings/SettingsController.h"

namespace Vornhelm::Tarnwick::Main {

/// The main menu. Loads its tabs behind the splash screen, and lets other code open them.
class MainController : public Component, public ServiceMenu {
    REFLECTED(MainController, Component)

  public:
    /// Returns an empty reference while no menu is loaded.
    static Ref<MainController> GetInstance() { return _instance; }
    /// Whether the tabs are loaded and the service has sent the player's profile.
    static bool IsReady() { return _instance && _instance->_isReady; }

    // --- Pushed by the service; a banner leads to the page where the player can answer ---

    void ShowMessageNotification(const Brannic::ChatMessageEventArgs& message) override;
    void ShowFriendRequestNotification(const Skerrow::UserRef& user) override;
    void ShowLobbyInvite(const std::shared_ptr<const Brannic::LobbyInvite>& invite) override;

    // --- Navigation ---

    void OpenFriends();
    /// The party is on the friends page.
    void OpenParty();
    void OpenFriendRequests();
    void OpenShop();

  protected:
    void WhenCreated() override;
    void WhenStarted() override;
    void WhenDestroyed() override;

  private:
    // --- Startup, step by step ---
    Routine StartupRoutine();
    template <class Tab>
    Routine LoadTab(Ref<Tab>& tab, const char* scene, Ref<Transform> parent);
    void FinishStartup();
    static void InitializeServices();
    void SetUpTabs();
    /// If the player opened the game through a notification, opens what it was about.
    void FollowNotification();

    /// Whether a banner about this player may cover the menu now. Strangers share one limit, because they
    /// could take turns forever.
    bool MayShowBanner(const Skerrow::UserRef& player);

    static inline Ref<MainController> _instance;
    bool _isReady = false;

    Ref<SplashScreen> _splashScreen;
    /// The parent of the tabs beside the sidebar. Settings and messages also cover the sidebar.
    Ref<Transform> _contentTransform;
    Ref<Sidebar::Sidebar> _sidebar;
    Ref<Lobby::LobbyInviteDialog> _lobbyInviteDialog;
    Ref<NotificationView> _notificationView;
    Ref<Advertisement> _advertisement;

    /// How often a friend may interrupt the player.
    struct InterruptionLimits {
        RateLimit banners{1.0 / 15, 5};
        RateLimit invitations{1.0 / 30, 3};
    };
    std::map<std::string, InterruptionLimits> _friendLimits;  // by the friend's id
    RateLimit _strangersBanners{1.0 / 20, 3};
    RateLimit _strangersInvitations{1.0 / 60, 3};

    Ref<Play::PlayController> _playController;
    Ref<Profile::ProfileController> _profileController;
    Ref<Inventory::InventoryController> _inventoryController;
    Ref<Clan::ClanController> _clanController;
    Ref<Friends::FriendsController> _friendsController;
    Ref<Settings::SettingsController> _settingsController;
    Ref<Messages::MessagesController> _messagesController;
};

}  // namespace Vornhelm::Tarnwick::Main
