#pragma once

#include "tarnwick/backend/client/models/BackendPlayer.h"
#include "tarnwick/backend/client/models/InventoryRecords.h"
#include "tarnwick/core/Singleton.h"
#include "tarnwick/profile/ProfileSettings.h"

namespace Vornhelm::Tarnwick::Profile {

/// The levels of players. They count from 0, but players see them from 1.
///
/// The local player's level follows from the experience in their profile, and is computed at each call.
/// Players who have reached the highest level can exchange it for the next veteran medal, and start over.
class ProfileManager : public Singleton<ProfileManager> {
    REFLECTED(ProfileManager, Singleton<ProfileManager>)

  public:
    using ItemRef = std::shared_ptr<Brannic::InventoryItem>;
    using PlayerRef = std::shared_ptr<Brannic::BackendPlayer>;

    // --- The local player. Level and experience are 0 while there is no backend client. ---

    int GetLevel() const;
    /// The experience gathered within that level.
    int GetExperience() const;
    bool IsMaxLevel() const { return GetLevel() >= MaxLevel(); }

    // --- All levels ---

    int MaxLevel() const { return int(_settings->Levels().size()) - 1; }
    /// The experience that leads from a level to the next one.
    int GetLevelUpExperience(int level) const {
        return _settings->StartLevelUpXp() + level * _settings->LevelUpXpK();
    }
    /// Levels beyond the last one use its definition.
    const LevelDefinition& GetLevelDefinition(int level) const;
    /// The number as players see it.
    std::string GetLevelNumberText(const PlayerRef& player, int level) const;

    struct Progress {
        int level = 0, experience = 0;
    };
    /// Goes up as many levels as the experience allows, but not beyond the highest.
    Progress LevelUp(Progress progress) const;

    // --- Veteran medals ---

    static bool IsVeteranMedal(const Brannic::InventoryItem& item);
    /// Returns the player's medal, or null if there is none.
    static ItemRef FindVeteranMedal();
    bool CanGetVeteranMedal() const;
    /// Returns the backend's name for the exchange that gives the next medal.
    static std::string GetVeteranExchangeId(const ItemRef& medal);
    Task<Brannic::InventoryChange> ExchangeVeteranMedal();
    /// Does the whole exchange: afterwards, the player wears the new medal and is back at the first level.
    Task<> GetVeteranMedalAsync();

    // --- Statistics at the backend ---

    /// Stores the player's progress, including this gain. The profile does not change.
    void AddExperience(int gained);

  protected:
    void SetUp() override;
    void WhenDestroyed() override;

  private:
    AssetRef<ProfileSettings> _settings;
};

}  // namespace Vornhelm::Tarnwick::Profile
