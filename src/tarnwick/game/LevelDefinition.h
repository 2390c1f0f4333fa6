#pragma once

#include "engine/drawing/Sprite.h"
#include "engine/drawing/Texture.h"
#include "engine/scene/Asset.h"
#include "tarnwick/core/Engine.h"
#include "tarnwick/player/PlayerCharacters.h"

namespace Vornhelm::Tarnwick::Level {

/// A level's top view, for the radar.
struct LevelSchema {
    RECORD(LevelSchema)
    const AssetRef<Texture>& GetTexture() const { return _texture; }
    /// The camera's position when the picture was taken.
    const Vector3& GetCameraPosition() const { return _cameraPosition; }
    /// Half the picture's side length in metres.
    float GetCameraSize() const { return _cameraSize; }

    AssetRef<Texture> _texture;  // if null, the radar shows no map
    Vector3 _cameraPosition;
    float _cameraSize = 0;
};

/// A level for matches. Rooms and votes refer to it by its asset name.
class LevelDefinition : public Asset {
    REFLECTED(LevelDefinition, Asset)

  public:
    using PlayerCharacters = Player::PlayerCharacters;

    const std::string& GetName() const { return Name(); }
    /// The name that players see, in every language.
    const std::string& GetDisplayName() const { return _displayName; }
    const AssetRef<Sprite>& GetPreviewImage() const { return _previewImage; }
    const AssetRef<Texture>& GetFullScreenImage() const { return _fullScreenImage; }
    const LevelSchema& GetSchema() const { return _schema; }
    /// The scene that contains the level itself.
    const std::string& GetSceneName() const { return _sceneName; }
    /// The modes that can be played in this level.
    const std::vector<std::string>& GetGameModes() const { return _gameModes; }
    const std::string& GetCtArms() const { return _ctArms; }
    const PlayerCharacters& GetCtCharacters() const { return _ctCharacters; }
    const std::string& GetTrArms() const { return _trArms; }
    const PlayerCharacters& GetTrCharacters() const { return _trCharacters; }

  private:
    std::string _displayName;
    AssetRef<Sprite> _previewImage;
    AssetRef<Texture> _fullScreenImage;
    LevelSchema _schema;
    std::string _sceneName;
    std::vector<std::string> _gameModes;
    std::string _ctArms;
    PlayerCharacters _ctCharacters;
    std::string _trArms;
    PlayerCharacters _trCharacters;
};
using LevelRef = AssetRef<LevelDefinition>;

/// The catalogue of playable levels; incomplete ones are left out.
class LevelCatalog {
  public:
    static std::vector<LevelRef> LoadAll();
    /// Makes worker threads read all levels' pictures, so that no frame has to wait for them later.
    static void Prepare();
    /// Whether the level has a scene, and characters for both teams.
    static bool IsValid(const LevelDefinition& level);
    static std::vector<LevelRef> FindByNames(const std::vector<std::string>& names);
    static std::vector<LevelRef> FindByMode(const std::string& mode);
    /// Throws IndexOutOfRangeError if the mode has no levels.
    static LevelRef RandomLevelOfMode(const std::string& mode);
    /// Throws ResourceNotFoundException if the level is missing, ArgumentError if it is incomplete.
    static LevelRef FindByName(const std::string& name);
};

}  // namespace Vornhelm::Tarnwick::Level
