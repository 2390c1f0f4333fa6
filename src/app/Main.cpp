#include <cstdio>

#include "app/Game.h"
#include "app/Services.h"
#include "app/Window.h"
#include "engine/runtime/Error.h"

int main(int count, char** arguments) {
    bool hasWindow = false;
    try {
        const auto options = App::Options::Parse({arguments + 1, arguments + count});
        if (options.showsHelp) {
            std::fputs(App::Options::Help().c_str(), stdout);
            return 0;
        }
        if (options.isService) {
            App::RunServices(options);
        } else {
            hasWindow = !options.isHeadless;
            const App::SharedServices services(options);
            App::Game(options).Run();
        }
        return 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        if (hasWindow) App::Window::ReportFailure(error.what());  // few players see a terminal
        return 1;
    }
}
