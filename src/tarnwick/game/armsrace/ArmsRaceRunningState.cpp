#include "tarnwick/game/armsrace/ArmsRaceRunningState.h"

#include <algorithm>

#include "tarnwick/game/armsrace/ArmsRaceController.h"
#include "tarnwick/game/armsrace/ArmsRaceProps.h"
#include "tarnwick/room/RoomService.h"

namespace Vornhelm::Tarnwick::Game::ArmsRace {

void ArmsRaceRunningState::Bind(const Ref<GameController>& controller) {
    _controller = controller.As<ArmsRaceController>();
    if (!_controller) throw InvalidCastError("this state requires an arms race");
}

void ArmsRaceRunningState::Enter() {
    _strandedPlayerWatch.Begin();
    _controller->SpawnPlayer();
}

void ArmsRaceRunningState::Tick() {
    _strandedPlayerWatch.TickInFight(*_controller);
}

bool ArmsRaceRunningState::IsFinished() {
    return std::ranges::any_of(RoomService::Players(), [this](const RoomPlayer& player) {
        return ArmsRaceProps::GetLevel(player) >= _controller->LadderLength();
    });
}

}  // namespace Vornhelm::Tarnwick::Game::ArmsRace
