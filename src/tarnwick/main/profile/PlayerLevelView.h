#pragma once

#include "engine/canvas/Button.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "tarnwick/backend/client/models/BackendPlayer.h"
#include "tarnwick/profile/ProfileStatistics.h"
#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::Main::Profile {

/// The local player's level, and the progress to the next one. At the highest level, it offers the next
/// veteran medal.
class PlayerLevelView : public View {
    REFLECTED(PlayerLevelView, View)

  public:
    using PlayerRef = std::shared_ptr<Brannic::BackendPlayer>;
    using Store = Tarnwick::Profile::ProfileStatistics::Store;

    using View::Show;
    void Show(const PlayerRef& player, const Store& store);

    void SetVeteranMedalRequested(Action<> action) { _veteranMedalRequested = std::move(action); }

  protected:
    void WhenCreated() override;

  private:
    void OnVeteranMedalButton();

    Ref<Image> _iconImage;
    Ref<Label> _levelIdText;
    Ref<Label> _levelNameText;
    /// Its text in the scene file is the format for the gathered and the needed experience.
    Ref<Label> _xpText;
    /// Its parent is as wide as the full bar.
    Ref<RectTransform> _progressImage;
    Ref<SceneObject> _progressLayout;
    Ref<Button> _getVeteranMedalButton;

    std::string _experienceFormat;
    float _fullWidth = 0;
    Action<> _veteranMedalRequested;
};

}  // namespace Vornhelm::Tarnwick::Main::Profile
