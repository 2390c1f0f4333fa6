#include "tarnwick/ui/TextView.h"

namespace Vornhelm::Tarnwick::UI {

FIELDS(TextView, _label)

}  // namespace Vornhelm::Tarnwick::UI
