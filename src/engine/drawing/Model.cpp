#include "engine/drawing/Model.h"

#include <algorithm>
#include <filesystem>

#include "engine/runtime/Error.h"
#include "engine/scene/Assets.h"

namespace Engine {

FIELDS(Model)

const Model::Node* Model::FindNode(std::string_view name) const {
    const auto found =
        std::find_if(_nodes.begin(), _nodes.end(), [&](const Node& node) { return node.name == name; });
    return found == _nodes.end() ? nullptr : &*found;
}

const Model::Clip* Model::FindClip(std::string_view name) const {
    const auto found =
        std::find_if(_clips.begin(), _clips.end(), [&](const Clip& clip) { return clip.name == name; });
    return found == _clips.end() ? nullptr : &*found;
}

void Model::WhenLoaded() {
    for (const Picture& picture : _pictures) {
        const auto path = (std::filesystem::path(Path()).parent_path() / picture.path).lexically_normal();
        const auto texture =
            Assets::Load<Texture>(std::filesystem::path(path).replace_extension().generic_string());
        if (!texture) throw ResourceNotFoundError("The model " + Path() + " has no picture " + path.string());
        texture->SetRepeats(true);
        picture.material->SetMainTexture(texture);
    }
    _pictures.clear();
}

}  // namespace Engine
