#include "tarnwick/main/Advertisement.h"

#include "engine/runtime/Journal.h"
#include "engine/runtime/TaskScheduler.h"
#include "engine/scene/Clock.h"
#include "engine/system/Application.h"
#include "engine/system/Download.h"
#include "engine/text/Localization.h"
#include "tarnwick/service/Skerrow.h"
#include "tarnwick/ui/TextureScaler.h"

namespace Vornhelm::Tarnwick::Main {

namespace Config = ServiceProtocol::Config;

FIELDS(Advertisement, _progress, _banner, _description, _title, _skipDescription, _goDescripiton, _skipButton,
       _goButton, _loadIndicator)

namespace {

/// How much further down the picture extends if there is no description, in canvas units.
constexpr float DescriptionHeight = 119;

constexpr std::size_t MaxPictureBytes = 8 << 20;

// Mistakes and gaps in the configuration must not hold up the player.

/// Returns the entry in the player's language, or else the default one. Empty if it is not a text.
std::string TextOf(const char* entry) {
    SkerrProfile& configuration = Skerrow::Instance()->ConfigProfile();
    Json value =
        configuration.GetValue(Format("{0}/{1}/{2}", Config::Languages, Localization::Language(), entry));
    if (!value.IsText()) value = configuration.GetValue(entry);
    return value.IsText() ? value.AsText() : std::string();
}

/// Returns 0 if the entry is not a number.
int SecondsToWait() {
    try {
        return Skerrow::Instance()->ConfigProfile().GetValue(Config::Countdown).ToInt32();
    } catch (const Error&) {
        return 0;
    }
}

}  // namespace

void Advertisement::WhenCreated() {
    _goButton->Clicked().Add(this, &Advertisement::OnGoClicked);
    _skipButton->Clicked().Add(this, &Advertisement::Hide);
}

void Advertisement::Show() {
    View::Show();
    _skipButton->SetInteractable(false);
    _progress->SetFillAmount(1);
    Fill();
    Detach(LoadBanner(TextOf(Config::Banner)));
    StopAllRoutines();
    StartRoutine(CountdownRoutine(SecondsToWait()));
}

void Advertisement::Fill() {
    _banner->GetObject()->SetActive(false);
    _loadIndicator->SetActive(true);
    const std::string description = TextOf(Config::Description);
    RectTransform& banner = *_banner->GetTransform()->AsRectangle();
    const float lower = Trim(description).empty() ? -DescriptionHeight : 0;
    banner.SetOffsets({banner.OffsetMin().x, lower}, banner.OffsetMax());
    _description->SetText(description);
    _title->SetText(TextOf(Config::Title));
    _skipDescription->SetText(TextOf(Config::Skip));
    _goDescripiton->SetText(TextOf(Config::Go));
}

Task<> Advertisement::LoadBanner(std::string address) {
    const Ref<Advertisement> self(this);
    Bytes picture;
    try {
        picture = co_await RunOnPool([address] { return DownloadData(address, MaxPictureBytes); });
    } catch (const Error& error) {
        Journal::Info(error.Message());  // the texts are enough without a picture
    }
    if (!self || !IsShown()) co_return;
    if (!picture.empty()) {
        _banner->SetTexture(TextureScaler::LoadTexture(picture));
        _banner->GetObject()->SetActive(true);
    }
    _loadIndicator->SetActive(false);
}

Routine Advertisement::CountdownRoutine(int seconds) {
    constexpr float timeout = 5;  // in seconds; a slow network may need minutes for the picture
    const double start = Clock::Time();
    while (_loadIndicator->IsActiveSelf() && Clock::Time() - start < timeout) co_yield Wait::Frame();
    for (float passed = 0; passed < float(seconds); passed += Clock::UnscaledFrameTime()) {
        _progress->SetFillAmount(1 - passed / float(seconds));
        co_yield Wait::Frame();
    }
    _progress->SetFillAmount(0);
    _skipButton->SetInteractable(true);
}

void Advertisement::OnGoClicked() {
    // The address comes from outside. OpenAddress throws if it is not a web address.
    Guard("opening the promotion's page", [] { Application::OpenAddress(TextOf(Config::Link)); });
    Hide();
}

}  // namespace Vornhelm::Tarnwick::Main
