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

const Model::Node* Model::FindNodeAt(std::string_view path) const {
    int parent = -1;
    while (true) {
        const std::string_view name = path.substr(0, path.find('/'));
        const auto found = std::find_if(_nodes.begin(), _nodes.end(), [&](const Node& node) {
            return node.parent == parent && node.name == name;
        });
        if (found == _nodes.end()) return nullptr;
        if (name.size() == path.size()) return &*found;
        parent = static_cast<int>(found - _nodes.begin());
        path.remove_prefix(name.size() + 1);
    }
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
        if (!texture) throw ResourceNotFoundError("the model " + Path() + " has no picture " + path.string());
        texture->SetRepeats(true);
        picture.material->SetMainTexture(texture);
    }
    _pictures.clear();
}

}  // namespace Engine
