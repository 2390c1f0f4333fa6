#pragma once

#include "engine/runtime/Guid.h"
#include "engine/scene/Templates.h"
#include "servers/players/PlayerServer.h"
#include "servers/store/Store.h"
#include "tarnwick/RemoveFolder.h"
#include "tarnwick/core/ServiceAddress.h"
#include "tarnwick/service/Skerrow.h"
#include "tarnwick/ui/UiFixture.h"

namespace Vornhelm::Tarnwick {

/// For screens of the menu: has a profile as the service sends it, but no service.
class SocialTest : public UiTest {
  protected:
    SocialTest() {
        world.SetSceneReader(ReadSceneFile);
        service = SceneObject::Create("Service")->AddComponent<Skerrow>();
        SetProfile({});
    }

    /// Takes friends in the service's format: "status;id;name;avatar;lobby;room".
    void SetProfile(const std::vector<std::string>& friends, int requests = 0) {
        JsonList list;
        for (const std::string& text : friends) list.push_back(text);
        service->Profile().SetAll(JsonMap{{ServiceProtocol::Profile::Id, "p1"},
                                          {ServiceProtocol::Profile::Name, "Me"},
                                          {ServiceProtocol::Profile::Avatar, ""},
                                          {ServiceProtocol::Profile::Friends, list},
                                          {ServiceProtocol::Profile::Lobby, nullptr},
                                          {ServiceProtocol::Profile::PlayTime, 0},
                                          {ServiceProtocol::Profile::Requests, requests}});
    }

    Ref<Skerrow> service;
};

/// The same with a service. A new player has a friend, Iris, and a request from Marek. Juno is a stranger.
class SocialServiceTest : public SocialTest {
  protected:
    SocialServiceTest() {
        Device::Current().dataFolder = folder;
        AccountCredential{"mine", "password"}.Save();
        ServiceAddress::Current().webSocketPort = server->Port();
        service->Connect();
        EXPECT_TRUE(RunUntil([&] { return service->Profile().IsLoaded(); }));
    }
    ~SocialServiceTest() override { RemoveFolder(folder); }

    const std::filesystem::path folder = std::filesystem::temp_directory_path() / NewGuid();
    Servers::Store store{folder / "players.sqlite"};
    std::unique_ptr<Servers::PlayerServer> server =
        std::make_unique<Servers::PlayerServer>(store, Servers::PlayerServer::Settings{.port = 0});
};

}  // namespace Vornhelm::Tarnwick
