#include "tarnwick/game/ui/players/AvatarSupport.h"

#include "tarnwick/core/Log.h"
#include "tarnwick/core/ResourceLoader.h"
#include "tarnwick/player/PlayerProps.h"
#include "tarnwick/room/RoomService.h"
#include "tarnwick/ui/TextureScaler.h"

namespace Vornhelm::Tarnwick::Game {

namespace {

constexpr int AvatarSize = 96;  // pixels
constexpr int AtlasWidth = 2048, AtlasHeight = 128;
constexpr int LargestCount = 18;  // they all fit next to the default avatar and a spare one

}  // namespace

FIELDS(AvatarConfig, _emptyAvatar)
FIELDS(AvatarSupport)

void AvatarSupport::Initialize(int playerCount) {
    if (_atlas) throw InvalidOperationError("the avatars have already been initialised");
    if (playerCount > LargestCount) {
        throw ArgumentError(Format("there is only room for the avatars of {0} players", LargestCount));
    }
    const auto config = ResourceLoader::Load<AvatarConfig>("Settings/AvatarConfig");
    _atlas = std::make_shared<Texture>(AtlasWidth, AtlasHeight, TextureFormat::Rgb, false);
    _defaultSprite = CreateSlot(0);
    for (int i = 1; i <= playerCount + 1; i++) _freeSprites.push_back(CreateSlot(i));
    Texture empty(config->EmptyAvatar()->GetPicture());
    TextureScaler::Scale(empty, AvatarSize, AvatarSize);
    CopyToSlot(empty, *_defaultSprite);
    for (const RoomPlayer& player : RoomService::Players()) LoadAvatar(player);
}

AssetRef<Sprite> AvatarSupport::CreateSlot(int number) const {
    return std::make_shared<Sprite>(_atlas, Rect(float(number * AvatarSize), 0, AvatarSize, AvatarSize));
}

void AvatarSupport::CopyToSlot(const Texture& picture, const Sprite& slot) {
    _atlas->SetPicture(int(slot.Rectangle().x), int(slot.Rectangle().y), picture.GetPicture());
    _atlas->Apply();
}

void AvatarSupport::LoadAvatar(const RoomPlayer& player) {
    if (!_atlas || _assignedSprites.contains(player->ActorNumber())) return;
    const std::optional<Bytes> jpeg = PlayerProps::GetAvatar(player);
    if (!jpeg || jpeg->empty()) return;
    // Use the client's error limit: others may send invalid avatars any number of times.
    Realtime::Client& client = RoomService::Client();
    if (_freeSprites.empty()) {
        return client.RecordError(
            Format("there is no room for the avatar of player {0}", player->ActorNumber()));
    }
    // Other clients may send anything. The game itself always sends this size.
    Texture picture;
    if (!picture.Load(*jpeg, AvatarSize) || picture.Width() != AvatarSize || picture.Height() != AvatarSize) {
        return client.RecordError(Format("player {0} has an invalid avatar", player->ActorNumber()));
    }
    const AssetRef<Sprite> slot = _freeSprites.front();
    _freeSprites.pop_front();
    _assignedSprites[player->ActorNumber()] = slot;
    CopyToSlot(picture, *slot);
}

AssetRef<Sprite> AvatarSupport::GetAvatar(const RoomPlayer& player) {
    if (!player) throw ArgumentNullError("an avatar requires a player");
    const Ref<AvatarSupport> support = Instance();
    const auto assigned = support->_assignedSprites.find(player->ActorNumber());
    return assigned != support->_assignedSprites.end() ? assigned->second : support->_defaultSprite;
}

void AvatarSupport::SetLocalAvatar(const Bytes& picture) {
    if (picture.empty()) return;
    Texture avatar;
    if (!avatar.Load(picture)) {
        return Log::Of<AvatarSupport>().Error("the local player's avatar cannot be read");
    }
    TextureScaler::Scale(avatar, AvatarSize, AvatarSize);
    PlayerProps::SetAvatar(RoomService::Client().LocalPlayer(), avatar.ToJpeg());
}

void AvatarSupport::OnPlayerLeft(const RoomPlayer& player) {
    const auto assigned = _assignedSprites.find(player->ActorNumber());
    if (assigned == _assignedSprites.end()) return;
    _freeSprites.push_back(assigned->second);
    _assignedSprites.erase(assigned);
}

void AvatarSupport::OnPlayerPropertiesChanged(const Realtime::ListRef& playerAndChanges) {
    const auto player = (*playerAndChanges)[0].As<RoomPlayer>();
    const auto changes = (*playerAndChanges)[1].As<Realtime::TableRef>();
    if (changes->Contains(PlayerProps::AvatarKey)) LoadAvatar(player);
}

}  // namespace Vornhelm::Tarnwick::Game
