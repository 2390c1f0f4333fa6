#include "tarnwick/effects/camera/PlayerFocusEffect.h"

#include "engine/scene/Clock.h"
#include "engine/scene/World.h"
#include "engine/system/Device.h"
#include "tarnwick/core/ComponentExtensions.h"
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
    for (float elapsed; (elapsed = Clock::Time() - _startTime) < _duration; co_yield Wait::Frame()) {
        // If the character dies in the meantime, the flight continues to where they were.
        if (character && character->GetObject()->IsActive())
            target = character->Position() + Vector3::Up * parameters._characterHeightOffset;
        const float time = elapsed / _duration;
        const Vector3 end =
            target + (_pivot->Position() - target).Normalized() * parameters._characterForwardOffset;
        _pivot->SetPosition(
            Vector3::Lerp(_startPosition, end, Clamp01(parameters._distancingCurve.Evaluate(time))));
        const Quaternion look = Quaternion::LookRotation(target - _pivot->Position());
        _pivot->SetRotation(Quaternion::Lerp(_pivot->Rotation(), look, Clamp01(15 * Clock::FrameTime())));
        GetTransform()->SetLocalEulerAngles(Player::Aim::AngleMath::LerpAngles(
            _startLocalAngles, Vector3::Zero, parameters._cameraLocalAnglesCorrectingCurve.Evaluate(time)));
    }
    co_yield TakeScreenshot();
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
