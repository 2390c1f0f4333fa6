#include "tarnwick/main/profile/AvatarImagePicker.h"

#include "engine/data/Files.h"
#include "engine/runtime/Journal.h"
#include "engine/system/PlatformServices.h"
#include "tarnwick/ui/Dialogs.h"
#include "tarnwick/ui/LocalizationTerms.h"

namespace Vornhelm::Tarnwick::Main::Profile {

namespace {

void Open(const std::string& path, const AvatarImagePicker::Callback& callback) {
    const std::optional<Bytes> file = ReadFile(path);
    const auto picture = MakeAsset<Texture>(1, 1, TextureFormat::Rgb);
    if (file && picture->Load(*file)) {
        callback(picture);
    } else {
        Dialogs::ShowAlert(LocalizationTerms::Common::ErrorTitle(),
                           LocalizationTerms::Service::OperationFailed());
    }
}

}  // namespace

bool GalleryAvatarPicker::IsAvailable() const {
    return PlatformServices::Current().picturePicker->IsAvailable();
}

void GalleryAvatarPicker::PickImage(Callback callback) {
    PlatformServices::Current().picturePicker->Pick(
        "", "image/*", [callback = std::move(callback)](const std::optional<std::string>& path) {
            Journal::Info("chosen picture: " + path.value_or("none"));
            if (path) Open(*path, callback);
        });
}

}  // namespace Vornhelm::Tarnwick::Main::Profile
