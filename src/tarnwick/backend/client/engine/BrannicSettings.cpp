#include "tarnwick/backend/client/engine/BrannicSettings.h"

#include "tarnwick/core/ResourceLoader.h"

namespace Vornhelm::Brannic {

FIELDS(BrannicSettings, _gameId, _gameCode)

const Engine::AssetRef<BrannicSettings>& BrannicSettings::Instance() {
    static const auto* const settings = new Engine::AssetRef<BrannicSettings>(
        Tarnwick::ResourceLoader::Load<BrannicSettings>("Settings/BrannicSettings"));
    return *settings;
}

}  // namespace Vornhelm::Brannic
