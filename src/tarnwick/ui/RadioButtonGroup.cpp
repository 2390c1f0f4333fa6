#include "tarnwick/ui/RadioButtonGroup.h"

#include "engine/canvas/Button.h"
#include "tarnwick/core/ComponentExtensions.h"

namespace Vornhelm::Tarnwick::UI {

FIELDS(RadioButtonGroupTemplate, _text, _image, _selectedImageColor, _selectedTextColor,
       _unselectedImageColor, _unselectedTextColor)
FIELDS(BooleanButtonGroup)

void RadioButtonGroupTemplate::WhenCreated() {
    ComponentExtensions::GetRequiredComponent<Button>(Ref(this))->Clicked().Add(Action<>(this, [this] {
        if (_clicked) _clicked();
    }));
}

void RadioButtonGroupTemplate::SetSelected(bool isSelected) {
    _image->SetColor(isSelected ? _selectedImageColor : _unselectedImageColor);
    _text->SetColor(isSelected ? _selectedTextColor : _unselectedTextColor);
}

}  // namespace Vornhelm::Tarnwick::UI
