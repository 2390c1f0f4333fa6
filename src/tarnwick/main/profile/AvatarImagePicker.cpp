#include "tarnwick/main/profile/AvatarImagePicker.h"

#include <algorithm>

#include "engine/data/Files.h"
#include "engine/runtime/Journal.h"
#include "engine/system/PlatformServices.h"
#include "tarnwick/ui/Dialogs.h"
#include "tarnwick/ui/LocalizationTerms.h"

namespace Vornhelm::Tarnwick::Main::Profile {

namespace {

void Open(const std::optional<Bytes>& file, const AvatarImagePicker::Callback& callback) {
    constexpr int enough = 400;  // pixels
    Picture picture;
    if (!file || !DecodePicture(*file, picture)) {
        Dialogs::ShowAlert(LocalizationTerms::Common::ErrorTitle(),
                           LocalizationTerms::Service::OperationFailed());
        return;
    }
    // Scaling a large photo in one step would fill a phone's memory, and would ignore most of its pixels.
    while (std::min(picture.width, picture.height) >= 2 * enough) picture = Halve(picture);
    callback(MakeAsset<Texture>(std::move(picture), TextureFormat::Rgb));
}

}  // namespace

bool GalleryAvatarPicker::IsAvailable() const {
    return PlatformServices::Current().picturePicker->IsAvailable();
}

void GalleryAvatarPicker::PickImage(Callback callback) {
    PlatformServices::Current().picturePicker->Pick(
        "", "image/*", [callback = std::move(callback)](const std::optional<std::string>& path) {
            Journal::Info("chosen picture: " + path.value_or("none"));
            if (path) Open(ReadFile(*path), callback);
        });
}

// --- An iPhone's photo library ---

PhotoLibraryAvatarPicker::PhotoLibraryAvatarPicker()
    : _picked([this](const Bytes& file, const std::optional<PhotoLibrary::Failure>& failure) {
          const Callback callback = std::exchange(_callback, {});
          if (failure) {
              Dialogs::ShowAlert(LocalizationTerms::Common::ErrorTitle(),
                                 Format("{0} ({1})", failure->text, failure->code));
          } else if (callback) {
              Open(file, callback);
          }
      }) {
    _library->Picked.Add(_picked);
}

PhotoLibraryAvatarPicker::~PhotoLibraryAvatarPicker() {
    _library->Picked.Remove(_picked);
}

bool PhotoLibraryAvatarPicker::IsAvailable() const {
    return _library->IsAvailable();
}

void PhotoLibraryAvatarPicker::PickImage(Callback callback) {
    if (!callback) throw ArgumentNullError("there is no callback for the picture");
    _callback = std::move(callback);
    _library->Pick();
}

}  // namespace Vornhelm::Tarnwick::Main::Profile
