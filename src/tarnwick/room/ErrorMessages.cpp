#include "tarnwick/room/ErrorMessages.h"

#include "tarnwick/room/RoomOperationErrors.h"
#include "tarnwick/ui/Dialogs.h"
#include "tarnwick/ui/LocalizationTerms.h"

namespace Vornhelm::Tarnwick {

namespace {

LocalizationTerms::Text TermFor(const std::exception_ptr& error) {
    using Realtime::RoomErrorCode;
    using Terms = LocalizationTerms;
    try {
        std::rethrow_exception(error);
    } catch (const Room::RoomJoinFailedException& failure) {
        const auto code = RoomErrorCode(failure.Code());
        if (code == RoomErrorCode::GameFull) return Terms::Lobby::Text13();
        if (code == RoomErrorCode::GameDoesNotExist) return Terms::MatchErrors::Over();
        return Terms::Category9::Text1();
    } catch (const Room::RoomOperationAbortedException&) {
        return Terms::Lobby::Text12();
    } catch (const Room::RoomVersionException&) {
        return Terms::MatchErrors::OtherVersion();
    } catch (const Room::RoomConnectFailedException&) {
        return Terms::Common::Text2();
    } catch (...) {
        return Terms::Service::OperationFailed();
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
