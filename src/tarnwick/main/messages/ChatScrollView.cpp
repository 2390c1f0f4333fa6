#include "tarnwick/main/messages/ChatScrollView.h"

namespace Vornhelm::Tarnwick::Main::Messages {

FIELDS(ChatScrollView)

}  // namespace Vornhelm::Tarnwick::Main::Messages
