#include "tarnwick/backend/client/services/AvatarCache.h"

#include <algorithm>
#include <atomic>
#include <fstream>
#include <unordered_map>
#include <utility>

#include "engine/data/Files.h"
#include "protocol/backend/Common.pb.h"
#include "tarnwick/backend/rpc/RpcLog.h"

namespace Vornhelm::Brannic {

using RpcSupport::RpcLog;

namespace {

Guarded<std::shared_ptr<AvatarCache>>& Current() {
    static auto& cache =
        *new Guarded<std::shared_ptr<AvatarCache>>;  // threads may still ask at the process's end
    return cache;
}

/// How many pictures fit in one answer; the backend refuses requests for more.
constexpr long LargestRequest = 16;

/// Avatar IDs come from the server. One that would lead out of the folder gets no file.
bool CanBeFileName(const std::string& avatarId) {
    return avatarId.size() <= 200 &&
           avatarId.find_first_of(std::string_view("/\\\0", 3)) == std::string::npos;
}

}  // namespace

std::shared_ptr<AvatarCache> AvatarCache::Instance() {
    return Current().Get();
}
void AvatarCache::SetInstance(std::shared_ptr<AvatarCache> cache) {
    Current().Set(std::move(cache));
}

AvatarCache::AvatarCache(const std::filesystem::path& cacheRoot,
                         std::shared_ptr<RpcSupport::RpcConnection> connection)
    : _directory(cacheRoot / "avatars"), _friendsRemote(std::move(connection)) {
    std::error_code error;
    std::filesystem::create_directories(_directory, error);
    if (error) {  // then the pictures are fetched each time
        RpcLog::Error("cannot create the folder for players' pictures: " + _directory.string() + ": " +
                      error.message());
    }
    if (RpcLog::DebugEnabled) RpcLog::Debug("pictures of players are in " + _directory.string());
}

void AvatarCache::LoadAvatars(const std::vector<std::shared_ptr<BackendPlayer>>& players, bool store) const {
    for (const auto& player : players) {
        if (!player) throw Engine::ArgumentError("a player is missing");
    }
    std::vector<std::shared_ptr<BackendPlayer>> missing;
    for (const auto& player : players) {
        const std::string id = player->AvatarId();
        if (id.empty()) continue;
        if (IsAvatarCached(id)) {
            player->SetAvatarImage(ReadAvatarFile(id));
        } else {
            missing.push_back(player);
        }
    }
    while (!missing.empty()) {
        const auto end = missing.begin() + std::min(LargestRequest, long(missing.size()));
        FetchAvatars({missing.begin(), end}, store);
        missing.erase(missing.begin(), end);
    }
}

void AvatarCache::FetchAvatars(const std::vector<std::shared_ptr<BackendPlayer>>& players, bool store) const {
    std::vector<std::string> ids;
    for (const auto& player : players) ids.push_back(player->AvatarId());
    std::unordered_map<std::string, BackendPlayer::Picture> pictures;
    for (const Protobuf::Avatar& avatar : _friendsRemote.GetAvatars(ids)) {
        const std::string& image = avatar.image();
        pictures[avatar.id()] =
            image.empty() ? nullptr : std::make_shared<Engine::Bytes>(image.begin(), image.end());
    }
    for (size_t i = 0; i < players.size(); ++i) {
        const auto picture = pictures.find(ids[i]);
        if (picture == pictures.end())
            throw Engine::KeyNotFoundError("the backend did not answer for avatar " + ids[i]);
        players[i]->SetAvatarImage(picture->second);
    }
    if (!store) return;
    for (const auto& [id, picture] : pictures) WriteAvatarFile(id, picture);
}

bool AvatarCache::IsAvatarCached(const std::string& avatarId) const {
    // A power failure may leave an empty file.
    std::error_code error;
    return CanBeFileName(avatarId) && std::filesystem::file_size(GetAvatarPath(avatarId), error) > 0 &&
           !error;
}

std::filesystem::path AvatarCache::GetAvatarPath(const std::string& avatarId) const {
    return _directory / (avatarId + ".picture");
}

BackendPlayer::Picture AvatarCache::ReadAvatarFile(const std::string& avatarId) const {
    try {
        if (CanBeFileName(avatarId)) {
            auto content = Engine::ReadFile(GetAvatarPath(avatarId));
            if (content) return std::make_shared<Engine::Bytes>(std::move(*content));
        }
        RpcLog::Error("there is no picture file for avatar " + avatarId);
    } catch (const Engine::FileError& error) {
        RpcLog::Error(error.Message());
    }
    return std::make_shared<Engine::Bytes>();
}

void AvatarCache::WriteAvatarFile(const std::string& avatarId, const BackendPlayer::Picture& picture) const {
    if (!picture || !CanBeFileName(avatarId)) return;
    // Several threads may store the same picture, and an incomplete file would be shown from then on, so the
    // file must appear complete or not at all. It is not synced to the disk: a lost picture can be fetched
    // again.
    static std::atomic<int> number = 0;
    const auto path = GetAvatarPath(avatarId);
    const auto part = path.string() + "." + std::to_string(++number);
    std::ofstream file(part, std::ios::binary);
    file.write(reinterpret_cast<const char*>(picture->data()), std::streamsize(picture->size()));
    file.close();
    std::error_code error;
    if (file) std::filesystem::rename(part, path, error);
    if (!file || error) {
        RpcLog::Error("the picture " + path.string() + " could not be written");
        std::filesystem::remove(part, error);
    }
}

}  // namespace Vornhelm::Brannic
