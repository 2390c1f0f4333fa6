#pragma once

#include <gtest/gtest.h>

#include "engine/runtime/Guid.h"
#include "protocol/backend/Players.pb.h"
#include "protocol/backend/Relationships.pb.h"
#include "tarnwick/OwnAddress.h"
#include "tarnwick/backend/ScriptedPeer.h"
#include "tarnwick/backend/client/core/BrannicClient.h"
#include "tarnwick/backend/rpc/RpcLog.h"

/// The backend client and a scripted peer to which it signs in, for tests of its services.
class ClientFixture : public testing::Test {
  protected:
    using TokenCredential = Vornhelm::Brannic::TokenCredential;

    ClientFixture() {
        using namespace Vornhelm::Brannic;
        BrannicClient::SetCachePath(folder);
        BrannicClient::Init("game", "1.0", BrannicPlatform::Unknown);
        client = BrannicClient::Instance();
        client->SetPrimaryHost(peer.Host());
        client->SetFallbackHost(peer.Host());
        peer.Returns("auth", std::string("session"));
    }
    ~ClientFixture() override {
        client = nullptr;
        Vornhelm::Brannic::BrannicClient::Shutdown();
        std::filesystem::remove_all(folder);
    }
    /// Records each time that the event is raised.
    template <class Event>
    void Record(Event& event, const std::string& name) {
        event.Add([this, name](const auto&...) {
            _raised.Change([&](std::string& names) { names += (names.empty() ? "" : " ") + name; });
        });
    }
    /// Waits until exactly these events have been raised since the last call, in this order.
    void ExpectRaised(const std::string& names) {
        EXPECT_TRUE(Eventually([&] { return _raised.Get() == names; })) << _raised.Get() << ", not " << names;
        _raised.Set({});
    }

    static Vornhelm::Brannic::Protobuf::RelatedPlayer MakePlayer(const std::string& id,
                                                                 int relationship = 0) {
        Vornhelm::Brannic::Protobuf::RelatedPlayer player;
        player.mutable_player()->set_id(id);
        player.mutable_player()->set_name("Player " + id);
        player.set_relationshipstatus(Vornhelm::Brannic::Protobuf::RelationshipStatus(relationship));
        return player;
    }
    void AnswerLocalPlayer(const std::string& id) { peer.Returns("getPlayer", MakePlayer(id).player()); }

    void SignIn() { client->AuthenticateAsync(std::make_shared<TokenCredential>("login")).Wait(); }

    const std::filesystem::path folder = std::filesystem::temp_directory_path() / Engine::NewGuid();
    ScriptedPeer peer{OwnAddress(), 2222};
    std::shared_ptr<Vornhelm::Brannic::BrannicClient> client;

  private:
    Vornhelm::Brannic::Guarded<std::string> _raised;
};
