#pragma once

#include <memory>
#include <string>

#include "engine/runtime/Bytes.h"
#include "tarnwick/backend/client/core/Guarded.h"
#include "tarnwick/backend/client/models/PlayerStatus.h"

namespace Vornhelm::Brannic {

/// One player as the backend describes them. Records are shared: caches, events and screens hold the same
/// one, and the backend's threads change it while others read. Missing texts are empty.
class BackendPlayer {
  public:
    using Picture = std::shared_ptr<const Engine::Bytes>;

    BackendPlayer() = default;
    BackendPlayer(std::string id, std::string uid, std::string name, std::string avatarId,
                  Picture avatarImage);
    virtual ~BackendPlayer() = default;

    /// Identifies the player in caches and remote calls.
    std::string Id() const { return _id.Get(); }
    void SetId(std::string id) { _id.Set(std::move(id)); }
    /// The id that is shown to users.
    std::string Uid() const { return _uid.Get(); }
    void SetUid(std::string uid) { _uid.Set(std::move(uid)); }
    std::string Name() const { return _name.Get(); }
    void SetName(std::string name) { _name.Set(std::move(name)); }
    std::string AvatarId() const { return _avatarId.Get(); }
    void SetAvatarId(std::string id) { _avatarId.Set(std::move(id)); }
    /// Null until it has been loaded.
    Picture AvatarImage() const { return _avatarImage.Get(); }
    void SetAvatarImage(Picture image) { _avatarImage.Set(std::move(image)); }
    /// In seconds.
    std::int32_t PlayTime() const { return _playTime.Get(); }
    void SetPlayTime(std::int32_t seconds) { _playTime.Set(seconds); }

    /// May be null.
    std::shared_ptr<PlayerStatus> Status() const { return _status.Get(); }
    void SetStatus(std::shared_ptr<PlayerStatus> status) { _status.Set(std::move(status)); }
    /// Offline and playing nothing if there is no status.
    OnlineStatus GetOnlineStatus() const;
    std::shared_ptr<const PlayInGame> GetPlayInGame() const;

    /// Whether the records have the same class and ID.
    bool operator==(const BackendPlayer& other) const;

  private:
    Guarded<std::string> _id, _uid, _name, _avatarId;
    Guarded<Picture> _avatarImage;
    Guarded<std::int32_t> _playTime;
    Guarded<std::shared_ptr<PlayerStatus>> _status;
};

}  // namespace Vornhelm::Brannic
