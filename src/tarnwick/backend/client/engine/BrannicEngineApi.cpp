#include "tarnwick/backend/client/engine/BrannicEngineApi.h"

#include <utility>

#include "engine/runtime/Journal.h"
#include "engine/scene/JsonRecords.h"
#include "engine/system/Device.h"
#include "engine/system/PlatformServices.h"
#include "tarnwick/backend/client/engine/BrannicEngineBridge.h"
#include "tarnwick/backend/client/engine/BrannicSettings.h"
#include "tarnwick/core/ServiceAddress.h"

namespace Vornhelm::Brannic {

FIELDS(LaunchPayload, Kind, FirstText, SecondText, ThirdText)

void BrannicEngineApi::Init() {
    Engine::SceneObject::CreateWith<BrannicEngineBridge>("BrannicEngineBridge");
    ReadLaunchPayload();
    const Engine::Device& device = Engine::Device::Current();
    BrannicClient::SetCachePath(device.cacheFolder);
    BrannicClient::Init(BrannicSettings::Instance()->GameId(), device.applicationVersion, GetPlatform());

    const std::string& host = Tarnwick::ServiceAddress::Current().host;
    BrannicClient::Instance()->SetPrimaryHost(host);
    BrannicClient::Instance()->SetFallbackHost(host);
}

BrannicPlatform BrannicEngineApi::GetPlatform() {
    const Engine::Device& device = Engine::Device::Current();
    if (device.IsAndroid()) return BrannicPlatform::Android;
    if (device.IsIos()) return BrannicPlatform::Ios;
    return BrannicPlatform::Unknown;
}

// --- The launch payload ---

void BrannicEngineApi::ReadLaunchPayload() {
    const auto text = std::exchange(Engine::PlatformServices::Current().launchPayload, std::nullopt);
    if (!text || text->empty()) return;
    // A notification that cannot be read must not keep the game from starting.
    Engine::Guard("reading what the game was opened with",
                  [&] { _launchPayload = Engine::FromJson<LaunchPayload>(Engine::Json::Parse(*text)); });
}

std::optional<LaunchPayload> BrannicEngineApi::TakeLaunchPayload() {
    return std::exchange(_launchPayload, std::nullopt);
}

}  // namespace Vornhelm::Brannic
