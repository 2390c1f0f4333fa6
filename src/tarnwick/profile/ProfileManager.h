#pragma once

#include "tarnwick/backend/client/models/BackendPlayer.h"
#include "tarnwick/backend/client/models/InventoryRecords.h"
#include "tarnwick/core/Singleton.h"
#include "tarnwick/profile/ProfileSettings.h"

namespace Vornhelm::Tarnwick::Profile {

/// The levels of players. A level is a number from 0; players see it from 1.
///
/// The local player's level follows from the experience in his profile and is worked out at each call. Who
/// has reached the highest level can have the next veteran medal for it, and begins anew.
class ProfileManager : public Singleton<ProfileManager> {
    REFLECTED(ProfileManager, Singleton<ProfileManager>)

  public:
    using ItemRef = std::shared_ptr<Brannic::InventoryItem>;
    using PlayerRef = std::shared_ptr<Brannic::BackendPlayer>;

    // --- The local player. Both are 0 before the backend's client has been made. ---

    int GetLevel() const;
    /// Gathered inside of that level.
    int GetExperience() const;
    bool IsMaxLevel() const { return GetLevel() >= MaxLevel(); }

    // --- All levels ---

    int MaxLevel() const { return int(_settings->Levels().size()) - 1; }
    /// What leads from a level to the next one.
    int GetLevelUpExperience(int level) const {
        return _settings->StartLevelUpXp() + level * _settings->LevelUpXpK();
    }
    /// Of the last one for all beyond it.
    const LevelDefinition& GetLevelDefinition(int level) const;
    /// The number as players see it.
    std::string GetLevelNumberText(const PlayerRef& player, int level) const;

    struct Progress {
        int level = 0, experience = 0;
    };
    /// Goes up as many levels as the experience is enough for, but not beyond the highest.
    Progress LevelUp(Progress progress) const;

    // --- Veteran medals ---

    static bool IsVeteranMedal(const Brannic::InventoryItem& item);
    /// The one that the player has; null when he has none.
    static ItemRef FindVeteranMedal();
    bool CanGetVeteranMedal() const;
    /// The backend's name of the exchange that gives the next one.
    static std::string GetVeteranExchangeId(const ItemRef& medal);
    Task<Brannic::InventoryChange> ExchangeVeteranMedal();
    /// The whole exchange: the player wears the new medal afterwards and is back at the first level.
    Task<> GetVeteranMedalAsync();

    /// Adds to the backend's statistics; the profile gets its experience from the service.
    void AddExperience(int gained);

  protected:
    void SetUp() override;
    void WhenDestroyed() override;

  private:
    AssetRef<ProfileSettings> _settings;
};

}  // namespace Vornhelm::Tarnwick::Profile
