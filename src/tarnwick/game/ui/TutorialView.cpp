#include "tarnwick/game/ui/TutorialView.h"

#include "engine/input/Input.h"
#include "engine/runtime/Journal.h"
#include "tarnwick/controls/PlayerControls.h"
#include "tarnwick/controls/hud/HUDView.h"
#include "tarnwick/controls/hud/ItemSelectView.h"
#include "tarnwick/controls/hud/ProgressView.h"
#include "tarnwick/core/Preferences.h"
#include "tarnwick/core/ResourceLoader.h"
#include "tarnwick/game/armsrace/ArmsRaceLevelUpIndicator.h"
#include "tarnwick/player/PlayerController.h"

namespace Vornhelm::Tarnwick::Game::UI {

FIELDS(TutorialView, _closeButton, _touchHints, _weaponHint, _keyHints)

using Tarnwick::Controls::InputSourceType;
using Tarnwick::Controls::ItemSelectView;
using Tarnwick::Controls::PlayerControls;
using Tarnwick::Controls::ProgressView;

static constexpr const char* ClosedKey = "TutorialClosed";

void TutorialView::ShowToNewPlayer(const Ref<Transform>& parent) {
    const bool isSimulated = PlayerControls::Instance()->SourceType() == InputSourceType::InputSimulator;
    if (_instance || isSimulated || !Preferences().Get(ClosedKey).empty()) return;
    _instance = Copy(ResourceLoader::Load<TutorialView>("UI/Match/Tutorial"), parent);
}

void TutorialView::Close() {
    Preferences().Set(ClosedKey, "yes");
    Guard("remembering that the hints were read", [] { Preferences().Save(); });
    Destroy(GetObject());
}

/// Replaces the names of keys with what is printed on the player's keyboard.
static void NameKeys(Label& label) {
    std::vector<std::string> words = Split(label.Text(), " ");
    for (std::string& word : words) {
        if (const auto* const key = EnumTableOf(Key{}).Find(word, false))
            word = Input::KeyLabel(Key(key->number));
    }
    const std::string text = Join(words, " ");
    if (text != label.Text()) label.SetText(text);
}

void TutorialView::WhenCreated() {
    for (const Ref<Label>& label : _keyHints->FindAllInDescendants<Label>(true)) NameKeys(*label);
    _closeButton->Clicked().Add(this, &TutorialView::Close);
    _closeButton->GetObject()->SetActive(false);
    StartRoutine(CloseButtonRoutine());
    GetTransform()->SetAsFirstSibling();  // messages of the match are shown above it
}

Routine TutorialView::CloseButtonRoutine() {
    co_yield Wait::Seconds(12.5f);
    _canClose = true;
}

/// Hides the hints while another screen is open above the match, and while the player is dead.
void TutorialView::EachFrame() {
    const Ref<PlayerControls> controls = PlayerControls::Instance();
    const bool isAlive = controls && controls->GetPlayer() && controls->GetPlayer()->IsLocal();
    // The progress bar for planting and defusing is in the same place as a hint.
    const bool isActing = isAlive && controls->HudView()->GetObject()->FindInDescendants<ProgressView>();
    const bool isPlaying = isAlive && !isActing && !controls->IsInputLocked();
    const bool usesTouchScreen = isPlaying && controls->SourceType() == InputSourceType::TouchScreen;
    _touchHints->SetActive(usesTouchScreen);
    // The weapon wheel and the arms race's note about a new weapon appear in the place of the weapon hint.
    const bool isChoosing = isAlive && controls->HudView()->GetObject()->FindInDescendants<ItemSelectView>();
    const Ref<Transform> match = GetTransform()->Parent();
    _weaponHint->SetActive(!isChoosing &&
                           !match->GetObject()->FindInDescendants<ArmsRace::ArmsRaceLevelUpIndicator>());
    _keyHints->SetActive(isPlaying && !usesTouchScreen);
    _closeButton->GetObject()->SetActive(usesTouchScreen && _canClose);
    // With keys, there is no pointer to press the button.
    if (isPlaying && !usesTouchScreen && Input::WasPressed(Key::Enter)) Close();
}

}  // namespace Vornhelm::Tarnwick::Game::UI
