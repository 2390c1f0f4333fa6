#pragma once

#include "engine/runtime/Guid.h"
#include "servers/backend/BackendServer.h"
#include "servers/players/PlayerServer.h"
#include "servers/store/Store.h"
#include "tarnwick/RemoveFolder.h"
#include "tarnwick/backend/client/ClientFixture.h"
#include "tarnwick/backend/client/core/BrannicClient.h"
#include "tarnwick/backend/client/engine/BrannicEngineApi.h"
#include "tarnwick/core/ServiceAddress.h"
#include "tarnwick/inventory/InventoryManager.h"
#include "tarnwick/profile/ProfileManager.h"
#include "tarnwick/service/Skerrow.h"
#include "tarnwick/ui/Dialogs.h"
#include "tarnwick/ui/UiFixture.h"

namespace Vornhelm::Tarnwick {

/// A new player, signed in to services that only this test uses.
class MenuTest : public UiTest {
  protected:
    MenuTest() {
        Device::Current().dataFolder = Device::Current().cacheFolder = folder;
        const AccountCredential credential{"mine", "password"};
        credential.Save();
        ServiceAddress::Current() = {.host = address, .webSocketPort = players->Port()};

        skerrow = SceneObject::CreateWith<Skerrow>("Skerrow");
        skerrow->Connect();
        Brannic::BrannicEngineApi::Init();
        Finish(Brannic::BrannicClient::Instance()->AuthenticateAsync(
            std::make_shared<Brannic::TokenCredential>(credential.LoginText())));
        if (!RunUntil([&] { return skerrow->Profile().IsLoaded(); })) throw Error("no profile arrived");
        Main::Inventory::InventoryManager::InitializeInstance();
        Profile::ProfileManager::InitializeInstance();
        account = std::stoi(skerrow->GetLocalPlayer()->Id());
    }
    ~MenuTest() override {
        Brannic::BrannicClient::Shutdown();
        RemoveFolder(folder);
    }

    const std::filesystem::path folder = std::filesystem::temp_directory_path() / NewGuid();
    const std::string address = OwnAddress();
    Servers::Store store{folder / "players.sqlite"};
    std::unique_ptr<Servers::PlayerServer> players = std::make_unique<Servers::PlayerServer>(
        store, Servers::PlayerServer::Settings{.host = address, .port = 0});
    std::unique_ptr<Servers::BackendServer> backend =
        std::make_unique<Servers::BackendServer>(store, Servers::BackendServer::Settings{address});

    Ref<Skerrow> skerrow;
    Servers::AccountId account = 0;  // the player's
};

}  // namespace Vornhelm::Tarnwick
