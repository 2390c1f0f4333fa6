#pragma once

#include <gtest/gtest.h>
#include <unistd.h>

#include "tarnwick/backend/ScriptedPeer.h"
#include "tarnwick/backend/client/core/BrannicClient.h"
#include "tarnwick/backend/rpc/RpcLog.h"

/// An address of this machine that no other test process uses: the backend's port is fixed.
inline std::string OwnAddress(int number = 0) {
    const int id = int(getpid()) * 4 + number;
    return "127." + std::to_string(1 + id / 64516 % 254) + "." + std::to_string(id / 254 % 254) + "." +
           std::to_string(1 + id % 254);
}

/// The backend client, signed in at a scripted peer, for tests of its services.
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
    void SignIn() { client->AuthenticateAsync(std::make_shared<TokenCredential>("login")).Wait(); }

    const std::filesystem::path folder =
        std::filesystem::temp_directory_path() / ("tarnwick-test-" + std::to_string(getpid()));
    ScriptedPeer peer{OwnAddress(), 2222};
    std::shared_ptr<Vornhelm::Brannic::BrannicClient> client;
};
