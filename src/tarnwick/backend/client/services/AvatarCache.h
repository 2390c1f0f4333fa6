#pragma once

#include <filesystem>
#include <memory>
#include <string>
#include <vector>

#include "tarnwick/backend/client/models/BackendPlayer.h"
#include "tarnwick/backend/client/remote/FriendsRemoteService.h"

namespace Vornhelm::Brannic {

/// Fills the pictures of players: from files, one for each avatar id, or else from the server. Every
/// operation blocks for the files and the remote call.
class AvatarCache {
  public:
    /// That of the client; null while there is none.
    static std::shared_ptr<AvatarCache> Instance();
    static void SetInstance(std::shared_ptr<AvatarCache> cache);

    /// Makes its folder below the given one.
    AvatarCache(const std::filesystem::path& cacheRoot,
                std::shared_ptr<RpcSupport::RpcConnection> connection);

    /// Asks the server for all pictures that no file has, in one call unless there are very many. `store`
    /// keeps them as files: for players whom a service holds on to, not for those who pass by.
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
    /// An empty picture when the file cannot be read; the log says why.
    BackendPlayer::Picture ReadAvatarFile(const std::string& avatarId) const;
    /// Does nothing for a missing picture. What fails is logged.
    void WriteAvatarFile(const std::string& avatarId, const BackendPlayer::Picture& picture) const;

  private:
    void FetchAvatars(const std::vector<std::shared_ptr<BackendPlayer>>& players, bool store) const;

    const std::filesystem::path _directory;
    const FriendsRemoteService _friendsRemote;
};

}  // namespace Vornhelm::Brannic
