#include "tarnwick/ui/BaseDialog.h"

#include "tarnwick/ui/UiUtils.h"

namespace Vornhelm::Tarnwick::UI {

FIELDS(BaseDialog, _closeButton)

void BaseDialog::WhenCreated() {
    _canvasTransform = UiUtils::FindCanvas(GetTransform())->GetTransform();
    if (_closeButton) _closeButton->SetAction({this, &BaseDialog::Close});
}

void BaseDialog::Show() {
    View::Show();
    GetTransform()->SetParent(_canvasTransform, false);
    GetTransform()->SetAsLastSibling();
}

}  // namespace Vornhelm::Tarnwick::UI
