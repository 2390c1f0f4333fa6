// The scene LobbyTest: the parts of a party's panel, with a party of made-up players.

#include "tarnwick/inventory/InventoryManager.h"
#include "tarnwick/main/lobby/LevelSelectDialog.h"
#include "tarnwick/main/lobby/LobbyData.h"
#include "tarnwick/main/lobby/LobbyInviteDialog.h"
#include "tarnwick/main/lobby/LobbyMembersView.h"
#include "tarnwick/main/lobby/LobbySearchGameView.h"
#include "tarnwick/main/lobby/LobbyToolbar.h"
#include "tarnwick/main/lobby/LobbyTypeSelectDialog.h"
#include "tarnwick/service/Skerrow.h"

namespace Vornhelm::Tarnwick::Test {

using namespace Main::Lobby;
namespace Key = ServiceProtocol::Lobby;

/// Stores the party in the player's profile, where the service would put it.
class LobbyTesting : public Component {
    REFLECTED(LobbyTesting, Component)

  protected:
    void WhenStarted() override {
        if (!Main::Inventory::InventoryManager::HasInstance()) {
            Main::Inventory::InventoryManager::InitializeInstance();
        }
        SetParty();
        _toolbar->SetLevelsAction({this, &LobbyTesting::ChooseLevels});
        _toolbar->SetLobbyTypeAction({this, &LobbyTesting::ChooseType});
        _invite->Clicked().Add(this, &LobbyTesting::ShowInvite);
        _start->Clicked().Add(Engine::Action<>(this, [this] { _search->Show(); }));
        _search->SetCancelAction({this, [this] { _search->Hide(); }});
        Refresh();
    }

  private:
    void SetParty() {
        const JsonList members = {"1;p1;Me;;;", "1;p2;Wren;;;", "2;p3;A player with a long name;;;"};
        const JsonMap data = {{"badgep1", "102"}, {"badgep2", "108"}};
        Skerrow::Instance()->Profile().SetAll(
            JsonMap{{ServiceProtocol::Profile::Id, "p1"},
                    {ServiceProtocol::Profile::Name, "Me"},
                    {ServiceProtocol::Profile::Avatar, ""},
                    {ServiceProtocol::Profile::Friends, JsonList()},
                    {ServiceProtocol::Profile::Lobby, JsonMap{{Key::Type, int(LobbyType::Private)},
                                                              {Key::Owner, "p1"},
                                                              {Key::Flag, 1},
                                                              {Key::Members, members},
                                                              {Key::Invited, JsonList{"1;p4;Sorrel;;;"}},
                                                              {Key::Data, data}}}});
        SetLevels({"Harbor"});
    }
    static JsonMap& Party() {
        return Skerrow::Instance()->Profile().Data().At(ServiceProtocol::Profile::Lobby).AsMap();
    }
    static void SetLevels(const LevelSelectDialog::Names& names) {
        const Json options = JsonMap{{"mode", "Defuse"}, {"levels", JsonList(names.begin(), names.end())}};
        Party().At(Key::Data).AsMap().Set(Key::Options, options.Write());
    }

    void Refresh() {
        const auto lobby = Skerrow::Instance()->GetLobby();
        _members->SetLobby(*lobby);
        const LobbyOptions options = LobbyData::GetOptions();
        _toolbar->ShowOptions(options.GameMode, options.Levels, lobby->Type(), true);
    }
    void ChooseLevels() {
        _levelDialog->ShowLevels(Level::LevelCatalog::LoadAll(), LobbyData::GetOptions().Levels,
                                 [this](const LevelSelectDialog::Names& names) {
                                     SetLevels(names);
                                     Refresh();
                                 });
    }
    void ChooseType() {
        _typeDialog->Show([this](LobbyType type) {
            Party().Set(Key::Type, int(type));
            Refresh();
        });
    }
    void ShowInvite() {
        const auto sender = Skerrow::ParsePlayerRecord("1;p5;Juniper;;;");
        _inviteDialog->Show(std::make_shared<Brannic::LobbyInvite>("party", sender, 0), {this, [] {}});
    }

    Ref<LobbyMembersView> _members;
    Ref<LobbyToolbar> _toolbar;
    Ref<LobbySearchGameView> _search;
    Ref<Button> _invite, _start;
    Ref<LobbyInviteDialog> _inviteDialog;
    Ref<LobbyTypeSelectDialog> _typeDialog;
    Ref<LevelSelectDialog> _levelDialog;
};
FIELDS(LobbyTesting, _members, _toolbar, _search, _invite, _start, _inviteDialog, _typeDialog, _levelDialog)

}  // namespace Vornhelm::Tarnwick::Test
