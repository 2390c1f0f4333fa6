#pragma once

#include <string>
#include <vector>

#include "engine/runtime/Bytes.h"
#include "protocol/backend/Protocol.h"
#include "tarnwick/backend/rpc/RpcServiceProxy.h"

namespace Vornhelm::Brannic {

/// Files that the backend stores for the player.
class StorageRemoteService : public RpcSupport::RpcServiceProxy {
  public:
    explicit StorageRemoteService(std::shared_ptr<RpcSupport::RpcConnection> connection);

    std::vector<Protobuf::StorageFile> ReadAllFiles(const CancellationToken& token = {}) const;
    Engine::Bytes ReadFile(const std::string& name, const CancellationToken& token = {}) const;
    void WriteFile(const std::string& name, const Engine::Bytes& data,
                   const CancellationToken& token = {}) const;
    void DeleteFile(const std::string& name, const CancellationToken& token = {}) const;
};

}  // namespace Vornhelm::Brannic
