#pragma once

#include <filesystem>
#include <memory>
#include <string>
#include <vector>

#include "tarnwick/backend/client/models/BackendPlayer.h"
#include "tarnwick/backend/client/remote/FriendsRemoteService.h"

namespace Vornhelm::Brannic {

/// Loads the pictures of players: from files, one for each avatar ID, or else from the server. Operations
/// block while they read or write files and wait for the server.
class AvatarCache {
  public:
    /// The client's cache; null if there is none.
    static std::shared_ptr<AvatarCache> Instance();
    static void SetInstance(std::shared_ptr<AvatarCache> cache);

    /// Creates the folder `avatars` in `cacheRoot`.
    AvatarCache(const std::filesystem::path& cacheRoot,
                std::shared_ptr<RpcSupport::RpcConnection> connection);

    /// Reads the pictures from their files, and requests the missing ones from the server, up to 16 in one
    /// call. `store` writes those to files: use it for players who will be shown again in later sessions.
    void LoadAvatars(const std::vector<std::shared_ptr<BackendPlayer>>& players, bool store = false) const;
    template <class Player>
    void LoadAvatars(const std::vector<std::shared_ptr<Player>>& players, bool store = false) const {
        LoadAvatars(std::vector<std::shared_ptr<BackendPlayer>>(players.begin(), players.end()), store);
    }
    void LoadAvatar(std::shared_ptr<BackendPlayer> player, bool store = false) const {
        LoadAvatars(std::vector{std::move(player)}, store);
    }
    template <class Players>
    void LoadAndStoreAvatars(const Players& players) const {
        LoadAvatars(players, true);
    }
    void LoadAndStoreAvatar(std::shared_ptr<BackendPlayer> player) const {
        LoadAvatar(std::move(player), true);
    }

    bool IsAvatarCached(const std::string& avatarId) const;
    std::filesystem::path GetAvatarPath(const std::string& avatarId) const;
    /// Returns an empty picture if the file cannot be read; the log says why.
    BackendPlayer::Picture ReadAvatarFile(const std::string& avatarId) const;
    /// Does nothing if there is no picture. Failures are logged.
    void WriteAvatarFile(const std::string& avatarId, const BackendPlayer::Picture& picture) const;

  private:
    void FetchAvatars(const std::vector<std::shared_ptr<BackendPlayer>>& players, bool store) const;

    const std::filesystem::path _directory;
    const FriendsRemoteService _friendsRemote;
};

}  // namespace Vornhelm::Brannic
