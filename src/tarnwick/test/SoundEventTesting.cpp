// The scene SoundTest: all weapons, the bomb and the player, heard from nearby and from far away.

#include "engine/audio/AudioSystem.h"
#include "engine/canvas/Button.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "engine/input/Input.h"
#include "tarnwick/controls/PlayerControls.h"
#include "tarnwick/core/ComponentExtensions.h"
#include "tarnwick/level/SpawnPointChooser.h"
#include "tarnwick/player/PlayerController.h"
#include "tarnwick/player/PlayerInputSnapshot.h"
#include "tarnwick/player/PlayerManager.h"
#include "tarnwick/player/PlayerProps.h"
#include "tarnwick/player/camera/PlayerMainCamera.h"
#include "tarnwick/test/BombTesting.h"
#include "tarnwick/weapons/WeaponResources.h"
#include "tarnwick/weapons/WeaponryController.h"

namespace Vornhelm::Tarnwick::Test {
namespace {

/// A weapon in the list of tools.
class SoundTestWeaponItem : public Component {
    REFLECTED(SoundTestWeaponItem, Component)

  public:
    Engine::Action<> Action;
    void SetWeapon(const Inventory::WeaponParameters& weapon) {
        _image->SetSprite(weapon.Sprites().Line());
        _text->SetText(weapon.DisplayName());
    }

  protected:
    void WhenStarted() override {
        _button->Clicked().Add(Engine::Action<>(this, [this] {
            if (Action) Action();
        }));
    }

  private:
    Ref<Image> _image;
    Ref<Label> _text;
    Ref<Button> _button;
};
FIELDS(SoundTestWeaponItem, _image, _text, _button)

/// The M key opens the tools, and Escape closes them. L detaches the camera from the player, or attaches it
/// again.
class SoundEventTesting : public BombTesting {
    REFLECTED(SoundEventTesting, BombTesting)

  protected:
    void WhenStarted() override {
        for (const auto& weapon : Inventory::WeaponResources::LoadAllParameters()) {
            const auto item = Copy(_weaponItem, _weaponItem->GetTransform()->Parent());
            item->SetWeapon(*weapon);
            item->Action = {this, [this, id = weapon->Id()] {
                                LocalPlayer()->WeaponryController()->SetWeaponById(
                                    id, Inventory::WeaponSetMode::SetAndTake);
                                _toolsWindow->SetActive(false);
                            }};
        }
        Destroy(_weaponItem->GetObject());
        AddTool(_unlimitedHp, [this] { Respawn(1'000'000'000); });
        AddTool(_defaultHp, [this] { Respawn(100); });
        AddTool(_fireNonStop, [this] { _firesNonStop = !_firesNonStop; });
        AddTool(_turnVolumeOnOff, [this] {
            _isMuted = !_isMuted;
            AudioSystem::Current().SetBusVolume("Master", _isMuted ? 0 : 1);
        });
        BombTesting::WhenStarted();
    }

    void OnSetupFinished() override {
        BombTesting::OnSetupFinished();
        Player::PlayerManager::Instance()->SetSpawnsLimited(false);
        Controls::PlayerControls::Instance()->SetInputHandler(
            {this, [this](Player::PlayerInputSnapshot& input) { input.Fire |= _firesNonStop; }});
    }

    void InstantiatePlayer(Game::Team team, const Game::SpawnPoint& spawnPoint) override {
        Game::PlayerProps::SetTeam(RoomService::Client().LocalPlayer(), team);
        Player::PlayerManager::Instance()->InstantiateLocalPlayer(team, spawnPoint.Position(),
                                                                  spawnPoint.Rotation(), _health, 100, true,
                                                                  false, std::numeric_limits<float>::max());
    }

    /// Replaces LevelTesting's keys for weapons.
    void EachFrame() override {
        if (LocalPlayer()) {
            const Vector3 player = LocalPlayer()->CachedTransform()->Position();
            _distanceText->SetText(
                Engine::ToText(Vector3::Distance(player, MainCamera()->GetTransform()->Position())));
            if (Input::WasPressed(Key::L)) SwitchCamera();
        }
        if (Input::WasPressed(Key::M)) _toolsWindow->SetActive(true);
        if (Input::WasPressed(Key::Escape)) _toolsWindow->SetActive(false);
    }

  private:
    void AddTool(const Ref<Button>& button, std::function<void()> action) {
        button->Clicked().Add(Action<>(this, [this, action = std::move(action)] {
            action();
            _toolsWindow->SetActive(false);
        }));
    }
    void Respawn(int health) {
        _health = health;
        SpawnPlayer();
    }
    void SwitchCamera() {
        if (LocalPlayer()->ViewMode() == Player::ViewMode::FPS) {
            ComponentExtensions::GetRequiredComponent<Player::PlayerMainCamera>(MainCamera()->GetObject())
                ->Unbind();
            LocalPlayer()->SwitchToTpsView();
        } else {
            LocalPlayer()->SwitchToFpsView();
            LocalPlayer()->AttachMainCamera(MainCamera());
        }
    }

    Ref<Label> _distanceText;
    Ref<SoundTestWeaponItem> _weaponItem;
    Ref<SceneObject> _toolsWindow;
    Ref<Button> _unlimitedHp, _defaultHp, _fireNonStop, _turnVolumeOnOff;

    int _health = 100;
    bool _firesNonStop = false;
    bool _isMuted = false;
};
FIELDS(SoundEventTesting, _distanceText, _weaponItem, _toolsWindow, _unlimitedHp, _defaultHp, _fireNonStop,
       _turnVolumeOnOff)

}  // namespace
}  // namespace Vornhelm::Tarnwick::Test
