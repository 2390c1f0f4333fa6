#include "tarnwick/main/sidebar/SettingsButton.h"

#include "tarnwick/ui/LocalizationTerms.h"

namespace Vornhelm::Tarnwick::Main::Sidebar {

FIELDS(SettingsButton, _popupMenu)

void SettingsButton::WhenCreated() {
    const auto video = std::make_shared<PopupMenuItem>(LocalizationTerms::VideoSettings::Text6());
    const auto controls = std::make_shared<PopupMenuItem>(LocalizationTerms::ControlSettings::Text4());
    _popupMenu->AddItem(video);
    _popupMenu->AddItem(controls);
    _popupMenu->SetItemSelectedHandler({this, [this, video](const PopupMenuItemRef& item) {
                                            const Action<>& action = item == video ? _videoSettingsSelected
                                                                                   : _controlSettingsSelected;
                                            if (action) action();
                                        }});
}

}  // namespace Vornhelm::Tarnwick::Main::Sidebar
