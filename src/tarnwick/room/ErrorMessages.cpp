#include "tarnwick/room/ErrorMessages.h"

#include "tarnwick/room/RoomOperationErrors.h"
#include "tarnwick/ui/Dialogs.h"
#include "tarnwick/ui/LocalizationTerms.h"

namespace Vornhelm::Tarnwick {

namespace {

LocalizationTerms::Text TermFor(const std::exception_ptr& error) {
    using Realtime::RoomErrorCode;
    try {
        std::rethrow_exception(error);
    } catch (const Room::RoomJoinFailedException& failure) {
        const bool isFull = RoomErrorCode(failure.Code()) == RoomErrorCode::GameFull;
        return isFull ? LocalizationTerms::Lobby::Text13() : LocalizationTerms::Lobby::Text1();
    } catch (const Room::RoomOperationAbortedException&) {
        return LocalizationTerms::Lobby::Text1();
    } catch (const Room::RoomConnectFailedException&) {
        return LocalizationTerms::Common::Text2();
    } catch (...) {
        return LocalizationTerms::Service::OperationFailed();
    }
}

}  // namespace

std::string ErrorMessages::MessageFor(const std::exception_ptr& error) {
    return TermFor(error).value_or("");
}

void ErrorMessages::ShowException(const std::exception_ptr& error) {
    try {
        std::rethrow_exception(error);
    } catch (const OperationCancelledError&) {
        return;
    } catch (...) {
        Dialogs::ShowAlert(LocalizationTerms::Common::ErrorTitle(), MessageFor(error));
    }
}

}  // namespace Vornhelm::Tarnwick
