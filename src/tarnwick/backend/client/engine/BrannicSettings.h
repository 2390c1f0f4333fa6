#pragma once

#include "engine/scene/Asset.h"

namespace Vornhelm::Brannic {

/// The IDs by which the backend knows the game: assets/Settings/BrannicSettings.yaml.
class BrannicSettings : public Engine::Asset {
    REFLECTED(BrannicSettings, Asset)

  public:
    /// Throws ResourceNotFoundException if there is none.
    static const Engine::AssetRef<BrannicSettings>& Instance();

    const std::string& GameId() const { return _gameId; }
    const std::string& GameCode() const { return _gameCode; }

  private:
    std::string _gameId;
    std::string _gameCode;
};

}  // namespace Vornhelm::Brannic
