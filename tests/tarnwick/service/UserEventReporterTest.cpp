#include "tarnwick/service/UserEventReporter.h"

#include "engine/runtime/Journal.h"
#include "engine/scene/Assets.h"
#include "engine/scene/World.h"
#include "protocol/backend/Analytics.pb.h"
#include "protocol/backend/Storage.pb.h"
#include "tarnwick/backend/RemoteJsonStore.h"
#include "tarnwick/backend/client/ClientFixture.h"
#include "tarnwick/room/RoomOperationErrors.h"
#include "tarnwick/settings/GameSettingsStore.h"

using namespace Vornhelm;
using namespace Vornhelm::Tarnwick;
namespace Protobuf = Vornhelm::Brannic::Protobuf;

namespace {

/// A session whose player stores their settings on the backend, with the region "fra".
class UserEventReporterTest : public ClientFixture {
  protected:
    UserEventReporterTest() {
        Assets::SetFolder("assets");
        Protobuf::StorageFile settings;
        settings.set_filename(Settings::SettingsKey("game"));
        settings.set_filedata(R"({"RegionCode": "fra"})");
        peer.Returns("readAllFiles", std::vector{settings});
        SignIn();
        Settings::GameSettingsStore::Create(std::make_shared<RemoteJsonStore>());
    }

    /// Returns the next event that arrives, as "category: details".
    std::string Reported() {
        std::vector<std::string> texts;
        EXPECT_TRUE(Eventually([&] {
            texts.clear();
            for (const auto& request : peer.Requests()) {
                if (request.method() != "event") continue;
                for (const auto& event :
                     ScriptedPeer::Argument<std::vector<Protobuf::UserEvent>>(request, 0)) {
                    texts.push_back(event.category() + ": " + event.details());
                }
            }
            return texts.size() > _seen;
        }));
        return texts.size() > _seen ? texts[_seen++] : "";
    }

    Engine::World world;

  private:
    size_t _seen = 0;
};

}  // namespace

TEST_F(UserEventReporterTest, CountsWhyNoRoomWasFound) {
    using namespace Room;
    struct Case {
        std::exception_ptr error;
        std::string value;
    };
    for (const Case& each : std::initializer_list<Case>{
             {RoomCreateFailedException(32765, "full").ToPointer(), "refused: GameFull"},
             {RoomJoinFailedException(12345, "?").ToPointer(), "refused: 12345"},
             {RoomConnectFailedException(Realtime::DisconnectCause::ExceptionOnConnect).ToPointer(),
              "no connection to MasterServer: ExceptionOnConnect"},
             {WrongPeerStateException("refused", Realtime::PeerState::Connecting).ToPointer(),
              "refused while Connecting"},
             {RoomRejoinRefusedException("no").ToPointer(), "RoomRejoinRefusedException"}}) {
        UserEventReporter::ReportRoomFailure(OperationCancelledError("the player went back").ToPointer());
        UserEventReporter::ReportRoomFailure(each.error);
        EXPECT_EQ(Reported(), "matchmaking failed in fra: " + each.value);
    }
    UserEventReporter::ReportRoomFailure(nullptr);
    EXPECT_EQ(Journal::TakeErrors().size(), 1);
}

TEST_F(UserEventReporterTest, CountsRewardsCraftsAndFailedSignIns) {
    const auto definition = std::make_shared<Brannic::ItemDefinition>();
    definition->Name = "Nest";
    definition->Properties["rarity"] = "3";
    const auto item = std::make_shared<Brannic::InventoryItem>();
    item->SetDefinition(definition);
    UserEventReporter::ReportEndOfMatchReward1({Brannic::CurrencyAmounts(102, 5), {}});  // not counted
    UserEventReporter::ReportEndOfMatchReward1({Brannic::CurrencyAmounts(101, 5), {}});
    UserEventReporter::ReportNextGameReward({{}, {item}});
    UserEventReporter::ReportCraft(*definition);
    UserEventReporter::ReportSignInFailure(CredentialType::GameCenter);
    EXPECT_EQ(Reported(), "first reward of a match: 5 coins");
    EXPECT_EQ(Reported(), "reward before the next match: Nest");
    EXPECT_EQ(Reported(), "crafted from Uncommon: Nest");
    EXPECT_EQ(Reported(), "sign-in failed: GameCenter");
}

TEST_F(UserEventReporterTest, RecordsAreStoredOnTheBackend) {
    auto settings = *Settings::GameSettingsStore::Instance().Settings();
    EXPECT_EQ(settings.RegionCode, "fra");
    settings.FpsCounter = true;
    RemoteJsonStore store;
    store.WriteAsync(Settings::SettingsKey("game"), settings).Wait();
    EXPECT_TRUE(store.Read(Settings::SettingsKey("game"), Settings::Game::GameSettings()).FpsCounter);
    EXPECT_EQ(store.Read("unknown", Settings::Game::GameSettings()).RegionCode, "");
    client = nullptr;
    Brannic::BrannicClient::Shutdown();
    EXPECT_THROW((void)store.WriteAsync("game", settings), Brannic::BrannicClientException);
}
