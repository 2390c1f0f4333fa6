#include "tarnwick/backend/client/services/PlayerStatusService.h"

#include "protocol/backend/Common.pb.h"
#include "protocol/backend/Players.pb.h"
#include "tarnwick/backend/client/ClientFixture.h"
#include "tarnwick/backend/client/services/AvatarCache.h"
#include "tarnwick/backend/rpc/RpcException.h"

using namespace Vornhelm::Brannic;

namespace {

class PlayerStatusServiceTest : public ClientFixture {
  protected:
    PlayerStatusServiceTest() {
        Protobuf::Player player;
        player.set_id("1");
        player.set_name("Ann");
        player.mutable_playerstatus()->set_onlinestatus(Protobuf::StateOnline);
        peer.Returns("getPlayer", player);
        AnswerAvatars();
    }

    /// The picture of avatar "x" is the text "picture of x"; that of "none" is empty.
    void AnswerAvatars() {
        peer.On("getAvatars", [this](const auto& request, auto& response) {
            ++fetches;
            std::vector<Protobuf::Avatar> avatars;
            for (const auto& id : ScriptedPeer::Argument<std::vector<std::string>>(request, 0)) {
                avatars.emplace_back().set_id(id);
                if (id != "none") avatars.back().set_image("picture of " + id);
            }
            *response.mutable_result() = ScriptedPeer::Encode(avatars);
        });
    }

    std::shared_ptr<BackendPlayer> MakePlayer(const std::string& avatar) {
        return std::make_shared<BackendPlayer>("id", "uid", "name", avatar, nullptr);
    }
    static std::string Text(const BackendPlayer::Picture& picture) {
        return picture ? std::string(picture->begin(), picture->end()) : "(null)";
    }

    std::atomic<int> fetches = 0;
};

}  // namespace

TEST_F(PlayerStatusServiceTest, ChangesTheLocalPlayerOnlyAfterTheServer) {
    EXPECT_FALSE(PlayerStatusService::Instance()->LocalPlayer());
    SignIn();
    const auto service = PlayerStatusService::Instance();
    const auto player = service->LocalPlayer();
    EXPECT_EQ(player->Name(), "Ann");
    service->SetAwayStatus().Wait();
    EXPECT_EQ(player->GetOnlineStatus(), OnlineStatus::StateAway);

    peer.Fails("setPlayerName", 500);
    EXPECT_THROW(service->SetPlayerName("Bea").Wait(), Vornhelm::RpcSupport::ErrorCode500Exception);
    EXPECT_EQ(player->Name(), "Ann");

    peer.Returns("setPlayerAvatar", std::string("new"));
    const auto picture = std::make_shared<const Engine::Bytes>(Engine::Bytes{1, 2, 3});
    EXPECT_THROW((void)service->SetPlayerAvatar(nullptr), Engine::ArgumentNullError);
    service->SetPlayerAvatar(picture).Wait();
    EXPECT_EQ(player->AvatarId(), "new");
    EXPECT_EQ(player->AvatarImage(), picture);
    EXPECT_EQ(*AvatarCache::Instance()->ReadAvatarFile("new"), *picture);
}

TEST_F(PlayerStatusServiceTest, PicturesComeFromFilesOrInOneCall) {
    SignIn();
    const auto cache = AvatarCache::Instance();
    const std::vector players{MakePlayer(""), MakePlayer("a"), MakePlayer("none"), MakePlayer("a"),
                              MakePlayer("../../a")};
    cache->LoadAvatars(players);
    EXPECT_EQ(fetches, 1);
    EXPECT_FALSE(cache->IsAvatarCached("a"));
    cache->LoadAndStoreAvatars(players);
    EXPECT_EQ(fetches, 2);
    EXPECT_EQ(Text(players[1]->AvatarImage()), "picture of a");
    EXPECT_EQ(Text(players[2]->AvatarImage()), "(null)");
    EXPECT_EQ(Text(players[4]->AvatarImage()), "picture of ../../a");

    const auto again = MakePlayer("a");
    cache->LoadAvatar(again);
    EXPECT_EQ(fetches, 2);
    EXPECT_EQ(Text(again->AvatarImage()), "picture of a");
    // The picture of "a" is the only file: no other may be stored, and no partial file is left.
    int files = 0;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder))
        files += entry.is_regular_file();
    EXPECT_EQ(files, 1);

    // Pictures are read from their files even if the request for the others fails.
    peer.Returns("getAvatars", std::vector<Protobuf::Avatar>());
    std::vector many(20, MakePlayer("b"));
    many.push_back(MakePlayer("a"));
    EXPECT_THROW(cache->LoadAvatars(many), Engine::KeyNotFoundError);
    EXPECT_EQ(Text(many.back()->AvatarImage()), "picture of a");
}
