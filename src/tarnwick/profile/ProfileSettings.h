#pragma once

#include "engine/drawing/Sprite.h"
#include "tarnwick/core/Engine.h"
#include "tarnwick/ui/LocalizationTerms.h"

namespace Vornhelm::Tarnwick::Profile {

/// How a player's level is named and shown.
struct LevelDefinition {
    RECORD(LevelDefinition)

    const AssetRef<Sprite>& Icon() const { return _icon; }
    /// In the current language.
    std::string Name() const { return LocalizationTerms::Get(_rank).value_or(_rank) + " " + _step; }

    AssetRef<Sprite> _icon;
    std::string _rank;  // its term
    std::string _step;  // of that rank
};

/// The levels, and the experience that each takes: assets/Settings/ProfileSettings.yaml.
class ProfileSettings : public Asset {
    REFLECTED(ProfileSettings, Asset)

  public:
    /// The experience needed to leave the first level.
    std::int32_t StartLevelUpXp() const { return _startLevelUpXp; }
    /// How much more each further level takes.
    std::int32_t LevelUpXpK() const { return _levelUpXpK; }
    /// At least one.
    const std::vector<LevelDefinition>& Levels() const { return _levels; }

  private:
    std::int32_t _startLevelUpXp = 3000;
    std::int32_t _levelUpXpK = 100;
    std::vector<LevelDefinition> _levels;
};

}  // namespace Vornhelm::Tarnwick::Profile
