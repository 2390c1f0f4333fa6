#pragma once

#include <map>

#include "engine/runtime/Bytes.h"
#include "tarnwick/backend/client/core/ServiceBase.h"
#include "tarnwick/backend/client/remote/StorageRemoteService.h"

namespace Vornhelm::Brannic {

/// The player's files on the server. All of them are loaded when a session starts, so that the game can read
/// without waiting; nothing is kept on the device.
class StorageService : public ServiceSingleton<StorageService> {
  public:
    using Data = std::shared_ptr<const Engine::Bytes>;

    explicit StorageService(const std::shared_ptr<RpcSupport::RpcConnection>& connection);

    /// Returns the file as it was loaded or last written here. Null if there is no such file, and between
    /// sessions.
    Data GetCachedFile(const std::string& name) const;
    bool IsFileCached(const std::string& name) const { return GetCachedFile(name) != nullptr; }

    /// Returns what the server has now. A copy that is already kept here does not change.
    Engine::Task<Data> ReadFileAsync(std::string name);
    Engine::Task<> WriteFileAsync(std::string name, Engine::Bytes data);
    Engine::Task<> DeleteFileAsync(std::string name);

    void Load() override;
    void Reset() override { _files.Set({}); }

  private:
    const StorageRemoteService _remote;
    Guarded<std::map<std::string, Data>> _files;
};

}  // namespace Vornhelm::Brannic
