#include "tarnwick/main/AvatarPicture.h"

#include <algorithm>

#include "tarnwick/service/Skerrow.h"
#include "tarnwick/ui/TextureScaler.h"

namespace Vornhelm::Tarnwick::Main {

namespace {

/// In pixels. The game creates avatars of 192 pixels, but a small file from another player could declare a
/// size that exhausts the memory.
constexpr int LargestSide = 512;

/// The most recently shown avatars by id, so that scrolling a list does not load them again. The picture for
/// an id never changes.
class RecentPictures {
  public:
    static AssetRef<Texture> Find(const std::string& avatarId) {
        const auto found = std::ranges::find(_pictures, avatarId, &Entry::first);
        if (found == _pictures.end()) return nullptr;
        std::rotate(_pictures.begin(), found, found + 1);
        return _pictures.front().second;
    }
    static void Add(const std::string& avatarId, const AssetRef<Texture>& picture) {
        constexpr size_t most = 48;
        _pictures.emplace(_pictures.begin(), avatarId, picture);
        if (_pictures.size() > most) _pictures.pop_back();
    }

  private:
    using Entry = std::pair<std::string, AssetRef<Texture>>;
    static inline std::vector<Entry>& _pictures = *new std::vector<Entry>;  // lives as long as the process
};

}  // namespace

void AvatarPicture::SetImage(const Ref<RawImage>& image) {
    _image = image;
    _defaultTexture = image->GetTexture();
}

void AvatarPicture::Show(const Brannic::BackendPlayer& player) {
    const int number = ++*_requests;
    const std::string avatarId = player.AvatarId();
    const AssetRef<Texture> known = RecentPictures::Find(avatarId);
    _image->SetTexture(known ? known : _defaultTexture);
    if (!known && !avatarId.empty()) Detach(LoadAsync(_image, _defaultTexture, avatarId, _requests, number));
}

Task<> AvatarPicture::LoadAsync(Ref<RawImage> image, AssetRef<Texture> defaultTexture, std::string avatarId,
                                std::shared_ptr<const int> latest, int number) {
    const auto bytes = co_await Skerrow::Instance()->GetAvatarImage(avatarId);
    if (!bytes || !image || *latest != number) co_return;
    AssetRef<Texture> picture = TextureScaler::LoadTexture(*bytes, LargestSide);
    // Bytes that are not a picture load as a single pixel, and anybody can send such bytes.
    if (picture->Width() == 1) picture = defaultTexture;
    RecentPictures::Add(avatarId, picture);
    image->SetTexture(picture);
}

}  // namespace Vornhelm::Tarnwick::Main
