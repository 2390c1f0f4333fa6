#include <unistd.h>

#include <filesystem>

#include "Measure.h"
#include "protocol/backend/Common.pb.h"
#include "protocol/backend/Players.pb.h"
#include "protocol/backend/Relationships.pb.h"
#include "tarnwick/backend/ScriptedPeer.h"
#include "tarnwick/backend/client/core/BrannicClient.h"
#include "tarnwick/backend/client/services/FriendsClient.h"
#include "tarnwick/backend/rpc/RpcConnection.h"

namespace {

using namespace Vornhelm::Brannic;

constexpr int FriendCount = 10'000;
constexpr size_t PictureSize = 4'000;

/// The friends service, connected to a peer that sends it 10,000 friends, each with their own picture.
class ManyFriends {
  public:
    ManyFriends() {
        std::vector<Protobuf::RelatedPlayer> friends;
        for (int i = 0; i < FriendCount; ++i) {
            Protobuf::Player& player = *friends.emplace_back().mutable_player();
            friends.back().set_relationshipstatus(Protobuf::Friend);
            player.set_id(std::to_string(1'000'000 + i));
            player.set_uid(player.id());
            player.set_name("Player " + player.id());
            player.set_avatarid("picture-" + player.id());
            player.mutable_playerstatus()->set_onlinestatus(Protobuf::StateOnline);
        }
        _peer.Returns("getPlayerFriends", friends);
        _peer.On("getAvatars", [](const auto& request, auto& response) {
            std::vector<Protobuf::Avatar> pictures;
            for (const auto& id : ScriptedPeer::Argument<std::vector<std::string>>(request, 0)) {
                pictures.emplace_back().set_id(id);
                pictures.back().set_image(std::string(PictureSize, 'x'));
            }
            *response.mutable_result() = ScriptedPeer::Encode(pictures);
        });
        BrannicClient::SetCachePath(_folder);
        BrannicClient::Init("game", "1", BrannicPlatform::Unknown);
        BrannicClient::Instance()->Connection()->Connect(_peer.Host(), _peer.Port());
    }
    ~ManyFriends() {
        BrannicClient::Shutdown();
        std::filesystem::remove_all(_folder);
    }

    void Load() {
        FriendsClient::Instance()->Load();
        if (FriendsClient::Instance()->GetFriends().size() != FriendCount) std::abort();
    }
    void ForgetPictures() {
        for (const auto& file : std::filesystem::directory_iterator(_folder / "avatars")) {
            std::filesystem::remove(file);
        }
    }

  private:
    const std::filesystem::path _folder =
        std::filesystem::temp_directory_path() / ("tarnwick-bench-" + std::to_string(getpid()));
    ScriptedPeer _peer;
};

const Measure load("load 10,000 friends", [] {
    ManyFriends friends;
    friends.Load();  // from now on, the pictures are on the device
    return Result{.value = Milliseconds([&] { friends.Load(); }), .unit = "ms", .limit = 1000};
});

const Measure firstLoad("load 10,000 friends, 40 MB of new pictures", [] {
    ManyFriends friends;
    return Result{.value = Milliseconds([&] { friends.Load(); }, [&] { friends.ForgetPictures(); }),
                  .unit = "ms"};
});

}  // namespace
