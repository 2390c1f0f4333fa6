#pragma once

#include <memory>
#include <optional>
#include <string>

namespace Vornhelm::Tarnwick {

/// One of the answers that a dialog offers. Which one was chosen is told by the object itself: compare it
/// with those that the dialog was given.
class DialogButton {
  public:
    /// ArgumentNullError without a name.
    explicit DialogButton(std::optional<std::string> name);
    virtual ~DialogButton() = default;

    /// What the button says. Subclasses may find it out anew each time.
    virtual std::string Name() const { return _name; }

  protected:
    DialogButton() = default;

  private:
    std::string _name;
};

/// Buttons are shared by dialogs and those who wait for their answers.
using DialogButtonRef = std::shared_ptr<const DialogButton>;

}  // namespace Vornhelm::Tarnwick
