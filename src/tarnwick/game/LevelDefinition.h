#pragma once

#include "engine/drawing/Sprite.h"
#include "engine/drawing/Texture.h"
#include "engine/scene/Asset.h"
#include "tarnwick/core/Engine.h"
#include "tarnwick/player/PlayerCharacters.h"

namespace Vornhelm::Tarnwick::Level {

/// A picture of a level from above, for the radar.
struct LevelSchema {
    RECORD(LevelSchema)
    const AssetRef<Texture>& GetTexture() const { return _texture; }
    /// Where the picture was taken from.
    const Vector3& GetCameraPosition() const { return _cameraPosition; }
    /// Half of its edge in metres.
    float GetCameraSize() const { return _cameraSize; }

    AssetRef<Texture> _texture;  // none: the radar shows no map
    Vector3 _cameraPosition;
    float _cameraSize = 0;
};

/// A level in which matches are played. The asset's name is what rooms and votes call it.
class LevelDefinition : public Asset {
    REFLECTED(LevelDefinition, Asset)

  public:
    using PlayerCharacters = Player::PlayerCharacters;

    const std::string& GetName() const { return Name(); }
    /// As players see it, in every language.
    const std::string& GetDisplayName() const { return _displayName; }
    const AssetRef<Sprite>& GetPreviewImage() const { return _previewImage; }
    const AssetRef<Texture>& GetFullScreenImage() const { return _fullScreenImage; }
    const LevelSchema& GetSchema() const { return _schema; }
    /// The scene with the level itself.
    const std::string& GetSceneName() const { return _sceneName; }
    /// The modes that can be played there.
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

/// Finds levels. Incomplete ones are left out.
class LevelCatalog {
  public:
    static std::vector<LevelRef> LoadAll();
    /// Has worker threads read all levels' pictures, so that no frame waits when they are asked for later.
    static void Prepare();
    /// It has a scene, and characters for both teams.
    static bool IsValid(const LevelDefinition& level);
    static std::vector<LevelRef> FindByNames(const std::vector<std::string>& names);
    static std::vector<LevelRef> FindByMode(const std::string& mode);
    /// IndexOutOfRangeError when the mode has none.
    static LevelRef RandomLevelOfMode(const std::string& mode);
    /// ResourceNotFoundException when it is missing, ArgumentError when it is incomplete.
    static LevelRef FindByName(const std::string& name);
};

}  // namespace Vornhelm::Tarnwick::Level
