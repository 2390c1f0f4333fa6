#include "tarnwick/main/WelcomeController.h"

#include "engine/scene/Scene.h"
#include "tarnwick/core/SectionNames.h"
#include "tarnwick/ui/LocalizationTerms.h"

namespace Vornhelm::Tarnwick::Main {

FIELDS(WelcomeController, _splashScreen)

void WelcomeController::WhenCreated() {
    _splashScreen->Show();
    _splashScreen->ShowProgress(*LocalizationTerms::Common::Text4());
}

void WelcomeController::ShowLoading() {
    _splashScreen->GetTransform()->SetAsLastSibling();
}

void WelcomeController::Continue() {
    ShowLoading();
    Scene::Load(SectionNames::Main);
}

}  // namespace Vornhelm::Tarnwick::Main
