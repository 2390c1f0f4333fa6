#pragma once

#include "engine/canvas/Label.h"
#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::UI {

/// A text that can be hidden.
class TextView : public View {
    REFLECTED(TextView, View)

  public:
    const std::string& Text() const { return _label->Text(); }
    /// A missing text clears the label.
    void SetText(const std::optional<std::string>& text) { _label->SetText(text.value_or("")); }
    const Color& GetColor() const { return _label->GetColor(); }
    void SetColor(const Color& color) { _label->SetColor(color); }

  private:
    Ref<Label> _label;
};

}  // namespace Vornhelm::Tarnwick::UI
