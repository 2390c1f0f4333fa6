#include "engine/system/Application.h"

#include <algorithm>

#include "engine/runtime/Text.h"
#include "engine/system/Process.h"

namespace Engine {
namespace {

struct State {
    std::vector<std::string> addresses;
    bool hasBrowser = false;
    bool isQuitting = false;
};

State& Shared() {
    static State& state = *new State;
    return state;
}

bool IsWebAddress(const std::string& address) {
    const std::string start = ToLower(address.substr(0, 8));
    return (start.starts_with("http://") || start.starts_with("https://")) &&
           std::none_of(address.begin(), address.end(), [](unsigned char c) { return c <= ' ' || c == 127; });
}

}  // namespace

void Application::OpenAddress(const std::string& address) {
    if (!IsWebAddress(address)) throw ArgumentError("not a web address: \"" + address + "\"");
    Shared().addresses.push_back(address);
    if (Shared().hasBrowser) Process({"xdg-open", address}, true);
}

const std::vector<std::string>& Application::OpenedAddresses() {
    return Shared().addresses;
}
void Application::SetHasBrowser(bool hasBrowser) {
    Shared().hasBrowser = hasBrowser;
}
void Application::Quit() {
    Shared().isQuitting = true;
}
bool Application::IsQuitting() {
    return Shared().isQuitting;
}

}  // namespace Engine
