#include "tarnwick/backend/client/remote/StorageRemoteService.h"

#include "protocol/backend/Storage.pb.h"
#include "tarnwick/backend/rpc/RpcInvoke.h"

namespace Vornhelm::Brannic {

StorageRemoteService::StorageRemoteService(std::shared_ptr<RpcSupport::RpcConnection> connection)
    : RpcServiceProxy(std::move(connection), "StorageRemoteService") {}

std::vector<Protobuf::StorageFile> StorageRemoteService::ReadAllFiles(const CancellationToken& token) const {
    return Invoke<std::vector<Protobuf::StorageFile>>("readAllFiles", token);
}

Engine::Bytes StorageRemoteService::ReadFile(const std::string& name, const CancellationToken& token) const {
    return Invoke<Engine::Bytes>("readFile", token, name);
}

void StorageRemoteService::WriteFile(const std::string& name, const Engine::Bytes& data,
                                     const CancellationToken& token) const {
    Invoke<void>("writeFile", token, name, data);
}

void StorageRemoteService::DeleteFile(const std::string& name, const CancellationToken& token) const {
    Invoke<void>("deleteFile", token, name);
}

}  // namespace Vornhelm::Brannic
