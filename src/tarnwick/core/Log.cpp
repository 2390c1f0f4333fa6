#include "tarnwick/core/Log.h"

#include "engine/runtime/Journal.h"

namespace Vornhelm::Tarnwick {

Log::Log(std::string tag) : _tag(std::move(tag)) {
    Engine::Journal::SetEnabled(false);
}

void Log::Error(std::string_view message) const {
    Engine::Journal::Error(_tag + ": " + std::string(message));
}
void Log::Error(const std::exception_ptr& error) const {
    Engine::Journal::Record(error, _tag);
}

}  // namespace Vornhelm::Tarnwick
