#pragma once

#include "engine/drawing/Sprite.h"
#include "engine/scene/Asset.h"
#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick::Game {

class GameController;

/// A game mode. Rooms, levels and lobbies refer to it by its asset name.
class GameMode : public Asset {
    REFLECTED(GameMode, Asset)

  public:
    const std::string& GetName() const { return Name(); }
    /// The template from which a match creates its controller.
    const Ref<GameController>& GetController() const { return _controller; }
    int GetMaxPlayers() const;

    // --- Texts for players, in the language that was set when the asset was loaded ---

    const std::string& GetLocalizedName() const { return _localizedName; }
    void SetLocalizedName(std::string name) { _localizedName = std::move(name); }
    const std::string& GetLocalizedDescription() const { return _localizedDescription; }
    /// "On" or "Off" for friendly fire, then for collisions between teammates; not translated.
    const std::vector<std::string>& GetLocalizedSettings() const { return _localizedSettings; }
    void SetLocalizedSettings(std::vector<std::string> settings) { _localizedSettings = std::move(settings); }

  protected:
    void WhenLoaded() override;

  private:
    Ref<GameController> _controller;
    std::string _localizedName, _localizedDescription;
    std::vector<std::string> _localizedSettings;
};

/// The game modes, by name.
class GameModes {
  public:
    /// Returns the modes that players can choose, in the order of assets/GameModes.yaml.
    static std::vector<std::string> Names();
    /// Throws ResourceNotFoundException if there is no such mode.
    static AssetRef<GameMode> Load(const std::string& name);
    static std::string GetLocalizedName(const std::string& name);
    static std::string GetLocalizedDescription(const std::string& name);
    static AssetRef<Sprite> GetPicture(const std::string& name);
};

}  // namespace Vornhelm::Tarnwick::Game
