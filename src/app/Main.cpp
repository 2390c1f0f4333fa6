#include <cstdio>

#include "app/Game.h"
#include "app/Services.h"
#include "engine/runtime/Error.h"

int main(int count, char** words) {
    try {
        const auto options = App::Options::Parse({words + 1, words + count});
        if (options.showsHelp) {
            std::fputs(App::Options::Help().c_str(), stdout);
            return 0;
        }
        if (options.isService) {
            App::RunServices(options);
        } else {
            const App::SharedServices services(options);
            App::Game(options).Run();
        }
        return 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
