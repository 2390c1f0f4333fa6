#include "tarnwick/account/SplashScreen.h"

namespace Vornhelm::Tarnwick::Main {

FIELDS(SplashScreen, _progress, _progressText)

void SplashScreen::Show() {
    View::Show();
    _progress->SetActive(false);
}

void SplashScreen::ShowProgress(const std::string& text) {
    _progress->SetActive(true);
    _progressText->SetText(text);
}

}  // namespace Vornhelm::Tarnwick::Main
