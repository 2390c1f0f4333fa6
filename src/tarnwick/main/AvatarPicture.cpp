#include "tarnwick/main/AvatarPicture.h"

#include "tarnwick/service/Skerrow.h"
#include "tarnwick/ui/TextureScaler.h"

namespace Vornhelm::Tarnwick::Main {

void AvatarPicture::SetImage(const Ref<RawImage>& image) {
    _image = image;
    _nobody = image->GetTexture();
}

void AvatarPicture::Show(const Brannic::BackendPlayer& player) {
    _image->SetTexture(_nobody);
    const int number = ++*_requests;
    const std::string avatarId = player.AvatarId();
    if (!avatarId.empty()) Detach(LoadAsync(_image, avatarId, _requests, number));
}

Task<> AvatarPicture::LoadAsync(Ref<RawImage> image, std::string avatarId, std::shared_ptr<const int> latest,
                                int number) {
    const auto bytes = co_await Skerrow::Instance()->GetAvatarImage(avatarId);
    if (bytes && image && *latest == number) image->SetTexture(TextureScaler::LoadTexture(*bytes));
}

}  // namespace Vornhelm::Tarnwick::Main
