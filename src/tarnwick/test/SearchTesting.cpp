#include "engine/canvas/Button.h"
#include "engine/canvas/Label.h"
#include "engine/runtime/Guid.h"
#include "tarnwick/game/GameMode.h"
#include "tarnwick/main/play/MatchmakingHelper.h"
#include "tarnwick/room/RoomAdmission.h"

namespace Vornhelm::Tarnwick::Test {

/// The scene SearchTest: just a button that searches for a room with other players in it.
class SearchTesting : public Component {
    REFLECTED(SearchTesting, Component)

  protected:
    void WhenCreated() override {
        RoomAdmission::Current() = std::make_shared<OpenDoor>();
        _search->Clicked().Add(Engine::Action<>(this, [this] { Detach(Search()); }));
    }
    void WhenDestroyed() override { RoomAdmission::Current() = nullptr; }

  private:
    struct OpenDoor : RoomAdmission {
        Task<std::optional<std::int32_t>> Ask(std::string, std::string) override {
            return Task<std::optional<std::int32_t>>::FromResult(0);
        }
    };

    Task<> Search() {
        const auto filter = std::make_shared<RoomSearchFilter>(Game::GameModes::Load("Defuse"));
        filter->SetFirstText(NewGuid());
        filter->SetSecondText("Player");
        try {
            co_await _helper->Search(filter);
            _helper->StayInRoom();
            _outcome->SetText("Found somebody");
        } catch (const OperationCancelledError&) {
            // cancelled by the player
        }
    }

    Ref<Button> _search;
    Ref<Label> _outcome;
    Ref<MatchmakingHelper> _helper;
};
FIELDS(SearchTesting, _search, _outcome, _helper)

}  // namespace Vornhelm::Tarnwick::Test
