#include "tarnwick/backend/client/services/StorageService.h"

#include "protocol/backend/Storage.pb.h"
#include "tarnwick/backend/rpc/RpcLog.h"

namespace Vornhelm::Brannic {

StorageService::StorageService(const std::shared_ptr<RpcSupport::RpcConnection>& connection)
    : ServiceSingleton(connection), _remote(connection) {}

void StorageService::Load() {
    std::map<std::string, Data> files;
    for (const Protobuf::StorageFile& file : _remote.ReadAllFiles()) {
        const std::string& data = file.filedata();
        if (RpcSupport::RpcLog::DebugEnabled) {
            RpcSupport::RpcLog::Debug("file " + file.filename() + ", " + std::to_string(data.size()) +
                                      " bytes");
        }
        if (!files.emplace(file.filename(), std::make_shared<Engine::Bytes>(data.begin(), data.end()))
                 .second) {
            throw Engine::DuplicateKeyError("the backend sent two files named " + file.filename());
        }
    }
    _files.Set(std::move(files));
}

StorageService::Data StorageService::GetCachedFile(const std::string& name) const {
    return _files.Read([&](const auto& files) {
        const auto file = files.find(name);
        return file == files.end() ? nullptr : file->second;
    });
}

Engine::Task<StorageService::Data> StorageService::ReadFileAsync(std::string name) {
    return RunAsync([=, this] {
        const Data data = std::make_shared<Engine::Bytes>(_remote.ReadFile(name));
        _files.Change([&](auto& files) { files.try_emplace(name, data); });
        return data;
    });
}

Engine::Task<> StorageService::WriteFileAsync(std::string name, Engine::Bytes data) {
    return RunAsync([this, name = std::move(name), data = std::make_shared<Engine::Bytes>(std::move(data))] {
        _remote.WriteFile(name, *data);
        _files.Change([&](auto& files) { files[name] = data; });
    });
}

Engine::Task<> StorageService::DeleteFileAsync(std::string name) {
    return RunAsync([=, this] {
        _remote.DeleteFile(name);
        _files.Change([&](auto& files) { files.erase(name); });
    });
}

}  // namespace Vornhelm::Brannic
