#pragma once

#include <memory>
#include <optional>
#include <string>

namespace Vornhelm::Tarnwick {

/// One of the answers that a dialog offers. To find out which one was chosen, compare the pressed button with
/// those that the dialog was given.
class DialogButton {
  public:
    /// Throws ArgumentNullError if there is no name.
    explicit DialogButton(std::optional<std::string> name);
    virtual ~DialogButton() = default;

    /// Returns the text on the button. Subclasses may determine it anew on each call.
    virtual std::string Name() const { return _name; }

  protected:
    DialogButton() = default;

  private:
    std::string _name;
};

/// Buttons are shared by dialogs and the code that waits for their answers.
using DialogButtonRef = std::shared_ptr<const DialogButton>;

}  // namespace Vornhelm::Tarnwick
