#include "tarnwick/effects/camera/PlayerFocusEffect.h"

#include "engine/physics/Physics.h"
#include "engine/scene/Clock.h"
#include "engine/scene/World.h"
#include "engine/system/Device.h"
#include "tarnwick/core/ComponentExtensions.h"
#include "tarnwick/core/GameLayers.h"
#include "tarnwick/core/ResourceLoader.h"
#include "tarnwick/player/aim/AngleMath.h"

namespace Vornhelm::Tarnwick::Effects {

FIELDS(PlayerFocusEffectParameters, _characterForwardOffset, _characterHeightOffset, _distancingCurve,
       _durationCurve, _cameraLocalAnglesCorrectingCurve, _audioClip, _soundEvent)
FIELDS(PlayerFocusEffect)

namespace {

/// Redirects a camera's picture from the screen to another target, as long as this object exists.
class Redirection {
  public:
    Redirection(Ref<Camera> camera, std::shared_ptr<const RenderTarget> target) : _camera(std::move(camera)) {
        _camera->SetTarget(std::move(target));
    }
    ~Redirection() {
        if (_camera) _camera->SetTarget(nullptr);
    }
    Redirection(const Redirection&) = delete;

  private:
    const Ref<Camera> _camera;
};

}  // namespace

void PlayerFocusEffect::WhenCreated() {
    _parameters = ResourceLoader::Load<PlayerFocusEffectParameters>("Settings/PlayerFocusEffectParameters");
    _pivot = SceneObject::Create("FocusCameraPivot")->GetTransform();
    _camera = ComponentExtensions::GetRequiredComponent<Camera>(GetObject());
    _sound = AudioSystem::Current().CreateInstance(_parameters->_soundEvent);
}
void PlayerFocusEffect::WhenDestroyed() {
    if (_pivot) Destroy(_pivot->GetObject());
    if (_sound) _sound->Release();
}

Routine PlayerFocusEffect::Play(Ref<Transform> character, Ref<RawImage> screenshotBackground) {
    if (!character) throw ArgumentNullError("there is no character to look at");
    if (!screenshotBackground) throw ArgumentNullError("there is no image for the still");
    _screenshotImage = screenshotBackground;
    _startTime = Clock::Time();

    const Ref<Transform> camera = GetTransform();
    _startPosition = camera->Position();
    const Vector3 offset = character->Position() - _startPosition;
    _pivot->SetPosition(_startPosition);
    _pivot->SetRotation(Quaternion::LookRotation(offset));
    camera->SetParent(_pivot);
    _startLocalAngles = camera->LocalEulerAngles();
    _duration = _parameters->_durationCurve.Evaluate(offset.Length());
    co_yield FlightRoutine(character);
}

Routine PlayerFocusEffect::FlightRoutine(Ref<Transform> character) {
    _sound->Start();
    const PlayerFocusEffectParameters& parameters = *_parameters;
    Vector3 target;
    for (float time = 0; time < 1; co_yield Wait::Frame()) {
        // The last step ends exactly at the goal, however long the frames take. The camera then stays there
        // for a frame before the still is taken, so that a character who was out of sight is drawn.
        time = std::min(float(Clock::Time() - _startTime) / _duration, 1.0f);
        // If the character dies in the meantime, the flight continues to where they were.
        if (character && character->GetObject()->IsActive())
            target = character->Position() + Vector3::Up * parameters._characterHeightOffset;
        _pivot->SetPosition(Vector3::Lerp(_startPosition, ChooseViewpoint(target),
                                          Clamp01(parameters._distancingCurve.Evaluate(time))));
        const Quaternion look = Quaternion::LookRotation(target - _pivot->Position());
        const float turn = time < 1 ? Clamp01(15 * Clock::FrameTime()) : 1;
        _pivot->SetRotation(Quaternion::Lerp(_pivot->Rotation(), look, turn));
        GetTransform()->SetLocalEulerAngles(Player::Aim::AngleMath::LerpAngles(
            _startLocalAngles, Vector3::Zero, parameters._cameraLocalAnglesCorrectingCurve.Evaluate(time)));
    }
    co_yield TakeScreenshot();
}

Vector3 PlayerFocusEffect::ChooseViewpoint(const Vector3& target) const {
    const Vector3 direct = (_startPosition - target).Normalized() * _parameters->_characterForwardOffset;
    for (const float turn : {0, 30, -30, 60, -60, 90, -90, 120, -120, 150, -150, 180}) {
        const Vector3 offset = Quaternion::AngleAxis(turn, Vector3::Up) * direct;
        constexpr float withGap = 1.1f;  // any nearer to a wall, the camera would see through it
        if (!Physics::Linecast(target, target + offset * withGap, Layers::Of(GameLayers::Level))) {
            return target + offset;
        }
    }
    return target + direct;
}

Routine PlayerFocusEffect::TakeScreenshot() {
    const Screen& screen = Device::Current().screen;
    if (!GraphicsDevice::Current()) {
        ShowStill(MakeAsset<Texture>(screen.width, screen.height, TextureFormat::Rgb, false));
        co_return;
    }
    // The image shows the render target itself, so nothing has to be read back.
    const auto target = std::make_shared<RenderTarget>(screen.width, screen.height);
    ShowStill(MakeAsset<Texture>(target));
    const Redirection toStill(_camera, target);
    if (GetWorld().IsDrawn()) {
        co_yield Wait::Frame();  // this frame's picture is the still: drawing another one would take too long
    } else {
        _camera->DrawNow();
    }
}

void PlayerFocusEffect::ShowStill(const AssetRef<Texture>& still) {
    _screenshotImage->SetTexture(still);
    _screenshotImage->GetObject()->SetActive(true);
    _screenshotImage->SetEnabled(true);
}

}  // namespace Vornhelm::Tarnwick::Effects
