#include "tarnwick/backend/RemoteJsonStore.h"

#include "tarnwick/backend/client/core/BrannicClient.h"
#include "tarnwick/backend/client/services/StorageService.h"
#include "tarnwick/backend/rpc/RpcException.h"

namespace Vornhelm::Tarnwick {

std::string RemoteJsonStore::ReadText(const std::string& key) const {
    const auto service = Brannic::StorageService::Instance();
    const auto data = service ? service->GetCachedFile(key) : nullptr;
    const Log& log = Log::Of<RemoteJsonStore>();
    if (log.IsDebugEnabled()) log.DebugFormat("read {0}: {1} bytes", key, data ? data->size() : 0);
    return data ? std::string(data->begin(), data->end()) : std::string();
}

Task<> RemoteJsonStore::WriteTextAsync(const std::string& key, const std::string& json) {
    (void)Brannic::BrannicClient::Instance();  // throws an error that says what is missing
    const Log& log = Log::Of<RemoteJsonStore>();
    if (log.IsDebugEnabled()) log.DebugFormat("write {0}: {1} bytes", key, json.size());
    return Brannic::StorageService::Instance()->WriteFileAsync(key, Bytes(json.begin(), json.end()));
}

Routine RemoteJsonStore::WriteTextRoutine(std::string key, std::string json) {
    const Task<> written = WriteTextAsync(key, json);
    written.OnCompleted([written] {
        try {
            if (written.Error()) std::rethrow_exception(written.Error());
        } catch (const RpcSupport::RpcConnectionException&) {
            // The player is told about the lost connection elsewhere.
        } catch (...) {
            Log::Of<RemoteJsonStore>().Error(std::current_exception());
        }
    });
    if (!written.IsCompleted()) co_yield Wait::Frame();
}

}  // namespace Vornhelm::Tarnwick
