#include "engine/scene/AssetParts.h"

#include <filesystem>

#include "engine/scene/Assets.h"

namespace Engine {
namespace {

std::vector<std::pair<std::string, AssetParts::Reader>>& Readers() {
    static auto* const readers = new std::vector<std::pair<std::string, AssetParts::Reader>>;
    return *readers;
}

}  // namespace

void AssetParts::AddReader(const std::string& ending, Reader reader) {
    Readers().emplace_back(ending, reader);
}

std::shared_ptr<Asset> AssetParts::Read(const std::string& path, const Type& type) {
    for (const auto& [whole, part] : PossibleSplits(path)) {
        for (const auto& [ending, reader] : Readers()) {
            if (!std::filesystem::exists(Assets::Folder() + "/" + whole + ending)) continue;
            if (auto asset = reader(whole, part, type)) return asset;
        }
    }
    return nullptr;
}

std::vector<AssetParts::PathSplit> AssetParts::PossibleSplits(const std::string& path) {
    std::vector<PathSplit> splits;
    for (size_t slash = path.rfind('/'); slash != path.npos && slash > 0;
         slash = path.rfind('/', slash - 1)) {
        splits.push_back({path.substr(0, slash), path.substr(slash + 1)});
    }
    return splits;
}

}  // namespace Engine
