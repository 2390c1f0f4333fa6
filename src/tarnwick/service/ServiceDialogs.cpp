#include "tarnwick/service/ServiceDialogs.h"

#include "engine/runtime/Journal.h"
#include "engine/runtime/Text.h"

namespace Vornhelm::Tarnwick {

void ServiceDialogs::ShowConnectionLost() {
    Engine::Journal::Error("the connection to the service is lost");
}

void ServiceDialogs::ShowAlert(std::int32_t alert) {
    Engine::Journal::Error("the service does not serve this game: " + Engine::ToText(alert));
}

void ServiceDialogs::ShowNotice(std::int32_t notice) {
    Engine::Journal::Error("the service has refused something: " + Engine::ToText(notice));
}

}  // namespace Vornhelm::Tarnwick
