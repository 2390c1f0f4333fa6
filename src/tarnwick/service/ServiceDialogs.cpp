#include "tarnwick/service/ServiceDialogs.h"

#include "engine/scene/Scene.h"
#include "tarnwick/core/SectionNames.h"
#include "tarnwick/main/BrannicManager.h"
#include "tarnwick/ui/Dialogs.h"
#include "tarnwick/ui/LocalizationTerms.h"

namespace Vornhelm::Tarnwick {

void ServiceDialogs::ShowConnectionLost() {
    Dialogs::ShowAlert(LocalizationTerms::Service::Text2(), LocalizationTerms::Service::Text1(),
                       [] { Scene::Load(SectionNames::Welcome); });
}

void ServiceDialogs::ShowAlert(std::int32_t alert) {
    Main::BrannicManager::ShowErrorDialog(alert);
}

void ServiceDialogs::ShowNotice(std::int32_t notice) {
    const auto known = LocalizationTerms::Service::Notice(notice);
    Dialogs::ShowAlert(LocalizationTerms::Common::ErrorTitle(),
                       known ? known : LocalizationTerms::Service::OperationFailed());
}

}  // namespace Vornhelm::Tarnwick
