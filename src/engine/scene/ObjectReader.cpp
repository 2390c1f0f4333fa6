#include "engine/scene/ObjectReader.h"

#include <algorithm>
#include <cctype>

#include "engine/runtime/Text.h"
#include "engine/scene/Layers.h"

namespace Engine {
namespace {

using Text = TextValue::Kind;

/// In an object's map, settings start with a small letter, components with a capital, children with a slash.
/// Each field of its transform and each value that its template offers is another setting.
const std::vector<std::string_view> Settings = {"use", "with", "values", "active", "layer", "tag"};

/// Returns "position" for _position or _localPosition.
std::string SettingFor(std::string_view field) {
    field.remove_prefix(field.starts_with("_local") ? 6 : 1);
    std::string name(field);
    name[0] = char(std::tolower(name[0]));
    return name;
}

/// Returns the last field with this name, so that a rectangle's own position takes precedence over the one
/// that all transforms have.
const Field* FindPoseField(const Type& transform, std::string_view setting) {
    if (setting.empty()) return nullptr;
    const std::vector<Field>& fields = transform.Fields();
    const auto found = std::find_if(fields.rbegin(), fields.rend(), [&](const Field& field) {
        return field.name.ends_with(setting.substr(1)) && SettingFor(field.name) == setting;
    });
    return found == fields.rend() ? nullptr : &*found;
}

bool IsComponent(std::string_view key) {
    return !key.empty() && key[0] >= 'A' && key[0] <= 'Z';
}
bool IsChild(std::string_view key) {
    return key.starts_with('/');
}

/// Whether the value describes several components of one type.
bool IsListOfMaps(const TextValue& value) {
    return value.kind == Text::List &&
           std::all_of(value.items.begin(), value.items.end(), [](const TextValue& item) {
               return item.kind == Text::Map || item.kind == Text::None;
           });
}

std::vector<Component*> ComponentsOf(const SceneObject& object, const Type& type) {
    std::vector<Component*> found;
    for (const Ref<Component>& component : object.GetComponents<Component>()) {
        if (&component->GetType() == &type) found.push_back(component.Get());
    }
    return found;
}

/// Returns null if there is none. Throws ArgumentError if several have this name.
const Type* FindComponentType(const std::string& name) {
    const Type* const type = Type::Find(name);
    return type && type->GetKind() == Type::Kind::Component ? type : nullptr;
}

bool IsTransform(const std::string& name) {
    return name.ends_with("Transform") && FindComponentType(name) &&
           FindComponentType(name)->IsA(Transform::StaticType());
}

std::string UnknownComponent(const std::string& name) {
    std::vector<std::string_view> known;
    for (const Type* type : Type::All()) {
        if (type->GetKind() == Type::Kind::Component && !type->IsAbstract()) known.push_back(type->Name());
    }
    const std::string hint = DidYouMean(name, known);
    return "there is no component '" + name + "'" +
           (hint.empty() ? "; an object below this one is written '/" + name + "'" : hint);
}

Ref<Transform> ChildAt(Ref<Transform> node, const std::vector<int>& path) {
    for (const int index : path) {
        if (index >= node->ChildCount()) return nullptr;
        node = node->Child(index);
    }
    return node;
}

}  // namespace

// --- Objects and components ---

void ObjectReader::ReadScene(const Ref<Transform>& parent) {
    if (_file.Root().kind != Text::Map && _file.Root().kind != Text::None) {
        return _file.AddMistake(_file.Root(), "a scene is a map of objects by their names");
    }
    for (const TextValue& object : _file.Root().items) {
        if (IsChild(object.key)) _file.AddMistake(object, "a top-level object is written without a slash");
        _roots.push_back(&Make(object.key, parent, object));
    }
    ReadAllFields();
}

void ObjectReader::ReadTemplate(Template& made, const std::string& name) {
    _roots.push_back(&Make(name, nullptr, _file.Root(), &made));
    if (const Template* const base = OriginOf(_origins, made.root->GetTransform()))
        made.values = base->values;
    if (const TextValue* const offers = _file.Root().Find("values")) ReadOffers(made, *offers);
    made.origins = _origins;
    made.isBuilt = true;
    ReadAllFields();
}

SceneObject& ObjectReader::Make(const std::string& name, const Ref<Transform>& parent, const TextValue& body,
                                Template* made) {
    const TextValue* const use = body.kind == Text::Text ? &body : body.Find("use");
    const Template* const origin = use ? TemplateFor(*use) : nullptr;
    Ref<SceneObject> object;
    if (origin) {
        object = Copy(origin->root, parent);
        object->SetName(name);
        _origins.emplace(object.Get(), origin);
    } else {
        const Type* transformType = parent ? &parent->GetType() : &Transform::StaticType();
        for (const TextValue& entry : body.items) {
            if (IsTransform(entry.key)) transformType = FindComponentType(entry.key);
        }
        object = SceneObject::Create(name, parent, *transformType);
    }
    if (made) made->root = object;
    ReadBody(*object, body);
    return *object;
}

const Templates::Template* ObjectReader::TemplateFor(const TextValue& use) {
    try {
        const Template* const found = _templates.Find(use.text);
        if (found && found->isBuilt) return found;
        _file.AddMistake(use, found ? "the template '" + use.text + "' uses itself"
                                    : "there is no template '" + use.text + "'");
    } catch (const Error& error) {
        _file.AddMistake(use, error.Message());
    }
    return nullptr;
}

void ObjectReader::ReadBody(SceneObject& object, const TextValue& body) {
    if (body.kind == Text::List) _file.AddMistake(body, "an object is a map, not " + body.Describe());
    if (body.kind != Text::Map) return;
    // Read its own entries first, so that their fields are set before those of the objects below it.
    for (const TextValue& entry : body.items) {
        if (!IsChild(entry.key)) ReadEntry(object, entry);
    }
    for (const TextValue& entry : body.items) {
        if (IsChild(entry.key)) Make(entry.key.substr(1), object.GetTransform(), entry);
    }
}

void ObjectReader::ReadEntry(SceneObject& object, const TextValue& entry) {
    try {
        if (IsComponent(entry.key)) {
            ReadComponent(object, entry);
        } else {
            ReadSetting(object, entry);
        }
    } catch (const Error& error) {
        _file.AddMistake(entry, error.Message());
    }
}

void ObjectReader::ReadComponent(SceneObject& object, const TextValue& entry) {
    const Type* const type = FindComponentType(entry.key);
    if (!type) return _file.AddMistake(entry, UnknownComponent(entry.key));

    // Change the components that the object already has, and add the rest.
    const std::vector<Component*> present = ComponentsOf(object, *type);
    const bool isSeveral = IsListOfMaps(entry);
    const size_t count = isSeveral ? entry.items.size() : 1;
    for (size_t i = 0; i < count; i++) {
        Component* const component = i < present.size() ? present[i] : object.AddComponent(*type).Get();
        _work.push_back({component, isSeveral ? &entry.items[i] : &entry, nullptr});
    }
}

void ObjectReader::ReadSetting(SceneObject& object, const TextValue& entry) {
    const std::string& key = entry.key;
    if (key == "use" || key == "values") return;  // read elsewhere
    if (key == "with") return ReadChanges(object, entry);
    if (key == "layer") return object.SetLayer(ReadLayer(entry));
    if (key == "tag") return object.SetTag(entry.text);
    if (key == "active") {
        bool isActive = true;
        Read(ValueTypeOf<bool>(), &isActive, entry, key);
        return object.SetActive(isActive);
    }
    Transform& transform = *object.GetTransform();
    if (const Field* const field = FindPoseField(transform.GetType(), key)) {
        _work.push_back({&transform, &entry, field});
        return;
    }
    const Template* const origin = OriginOf(_origins, object.GetTransform());
    if (origin && origin->values.contains(key)) return SetOffered(object, origin->values.at(key), entry);

    std::vector<std::string> names(Settings.begin(), Settings.end());
    for (const Field& field : transform.GetType().Fields()) names.push_back(SettingFor(field.name));
    if (origin) {
        for (const auto& [name, targets] : origin->values) names.push_back(name);
    }
    _file.AddMistake(entry, "'" + object.Name() + "' has no setting '" + key + "'" +
                                DidYouMean(key, {names.begin(), names.end()}));
}

void ObjectReader::ReadChanges(SceneObject& object, const TextValue& changes) {
    for (const TextValue& change : changes.items) {
        Ref<Transform> node = object.GetTransform();
        for (const std::string& name : Split(change.key, "/")) {
            if (node) node = node->FindChild(name);
        }
        if (node) {
            ReadBody(*node->GetObject(), change);
        } else {
            _file.AddMistake(change, "there is no '" + change.key + "' below '" + object.Name() + "'");
        }
    }
}

int ObjectReader::ReadLayer(const TextValue& value) {
    if (const auto number = TryParse<int>(value.text)) return *number;
    const int layer = Layers::Find(value.text);
    if (layer < 0) throw ArgumentError("there is no layer " + value.Describe());
    return layer;
}

// --- Values that templates offer ---

void ObjectReader::ReadOffers(Template& made, const TextValue& offers) {
    const Type& transform = made.root->GetTransform()->GetType();
    for (const TextValue& offer : offers.items) {
        made.values.erase(offer.key);  // may be inherited from the template that this one uses
        if (std::count(Settings.begin(), Settings.end(), offer.key) > 0 ||
            FindPoseField(transform, offer.key)) {
            _file.AddMistake(offer, "the object already has a setting '" + offer.key + "'");
        } else if (offer.kind == Text::List) {
            for (const TextValue& target : offer.items) ReadOffer(made, offer.key, target);
        } else {
            ReadOffer(made, offer.key, offer);
        }
    }
}

/// A target such as "Row/Label/Text._text" is the path of an object, then one of its settings or components,
/// or a component's field.
void ObjectReader::ReadOffer(Template& made, const std::string& name, const TextValue& target) {
    std::vector<std::string> names = Split(target.text, "/");
    Target found;
    found.key = names.back();
    names.pop_back();

    Ref<Transform> node = made.root->GetTransform();
    for (const std::string& child : names) {
        const Ref<Transform> next = node->FindChild(child);
        if (!next)
            return _file.AddMistake(target, "there is no '" + child + "' below '" + node->Name() + "'");
        found.node.push_back(next->SiblingIndex());
        node = next;
    }
    if (const size_t dot = found.key.find('.'); dot != std::string::npos) {
        found.field = found.key.substr(dot + 1);
        found.key.resize(dot);
        const Type* const type = FindComponentType(found.key);
        if (!type) return _file.AddMistake(target, UnknownComponent(found.key));
        if (ComponentsOf(*node->GetObject(), *type).empty() || !type->FindField(found.field)) {
            return _file.AddMistake(target, "'" + node->Name() + "' has no " + found.key + "." + found.field);
        }
    }
    made.values[name].push_back(std::move(found));
}

void ObjectReader::SetOffered(SceneObject& object, const std::vector<Target>& targets,
                              const TextValue& value) {
    for (const Target& target : targets) {
        const Ref<Transform> node = ChildAt(object.GetTransform(), target.node);
        if (target.field.empty()) {
            _renamed.push_back(value);
            _renamed.back().key = target.key;
            ReadEntry(*node->GetObject(), _renamed.back());
        } else {
            const Type& type = *FindComponentType(target.key);
            _work.push_back(
                {ComponentsOf(*node->GetObject(), type).front(), &value, type.FindField(target.field)});
        }
    }
}

const Templates::Template* ObjectReader::OriginOf(const Templates::Origins& origins, Ref<Transform> node) {
    std::vector<int> path;  // sibling indices, from the object up
    for (; node; node = node->Parent()) {
        const auto found = origins.find(node->GetObject().Get());
        if (found != origins.end()) {
            if (path.empty()) return found->second;
            // Inside a copy: return the origin of its counterpart in the template.
            std::reverse(path.begin(), path.end());
            return OriginOf(found->second->origins, ChildAt(found->second->root->GetTransform(), path));
        }
        if (node->Parent()) path.push_back(node->SiblingIndex());
    }
    return nullptr;
}

// --- Fields ---

void ObjectReader::ReadAllFields() {
    for (const Work& work : _work) {
        _owner = work.component->GetObject().Get();
        if (work.field) {
            Read(*work.field->type, work.field->In(dynamic_cast<void*>(work.component)), *work.value,
                 work.field->name);
        } else {
            ReadComponentFields(*work.component, *work.value);
        }
    }
    for (const Work& work : _work) {
        const Ref<Transform> transform = work.component->GetTransform();
        if (work.component == transform.Get()) transform->WhenFieldsSet();
    }
}

void ObjectReader::ReadComponentFields(Component& component, const TextValue& fields) {
    const Type& type = component.GetType();
    void* const start = dynamic_cast<void*>(&component);
    if (fields.kind != Text::Map) return ReadFields(type, start, fields);
    for (const TextValue& field : fields.items) {
        if (field.key == "enabled" && !type.FindField(field.key)) {
            bool isEnabled = true;
            Read(ValueTypeOf<bool>(), &isEnabled, field, field.key);
            component.SetEnabled(isEnabled);
        } else {
            ReadMember(type, start, field);
        }
    }
}

// --- References ---

Ref<SceneObject> ObjectReader::FindObject(const TextValue& reference) {
    Ref<Transform> node;
    bool isFirst = true;
    for (const std::string& name : Split(reference.text, "/")) {
        if (isFirst) {
            const bool isRelative = name == "." || name == "..";
            SceneObject* const start = isRelative ? _owner : FindNearest(name);
            if (!start) return nullptr;
            node = start->GetTransform();
        }
        if (name == "..") {
            node = node->Parent();
        } else if (name != "." && !isFirst) {
            node = node->FindChild(name);
        }
        if (!node) return nullptr;
        isFirst = false;
    }
    return node->GetObject();
}

/// Searches the owner and everything below it first, then the same for each ancestor, then the whole file. In
/// each search, the highest match wins; several at the same height are an error.
SceneObject* ObjectReader::FindNearest(std::string_view name) {
    if (_nodes.empty()) ListNodes();
    const auto named = _nodesByName.find(name);
    if (named == _nodesByName.end()) return nullptr;

    const auto findBetween = [&](int start, int end) -> SceneObject* {
        const std::vector<int>& all = named->second;
        const Node* best = nullptr;
        bool isClear = true;
        for (auto i = std::lower_bound(all.begin(), all.end(), start); i != all.end() && *i < end; ++i) {
            const Node& node = _nodes[size_t(*i)];
            if (best && node.depth > best->depth) continue;
            isClear = !best || node.depth < best->depth;
            best = &node;
        }
        if (!isClear)
            throw ArgumentError("several objects are called '" + std::string(name) + "'; write a path");
        return best ? best->object : nullptr;
    };
    for (Ref<Transform> above = _owner->GetTransform(); above; above = above->Parent()) {
        const auto node = _nodeOf.find(above->GetObject().Get());
        if (node == _nodeOf.end()) break;  // above the objects of this file
        if (SceneObject* const found = findBetween(node->second, _nodes[size_t(node->second)].end))
            return found;
    }
    return findBetween(0, int(_nodes.size()));
}

void ObjectReader::ListNodes() {
    for (SceneObject* root : _roots) ListNodes(root->GetTransform(), 0);
}

void ObjectReader::ListNodes(const Ref<Transform>& transform, int depth) {
    SceneObject* const object = transform->GetObject().Get();
    const int node = int(_nodes.size());
    _nodes.push_back({object, depth, 0});
    _nodesByName[object->Name()].push_back(node);
    _nodeOf.emplace(object, node);
    for (const Ref<Transform>& child : transform->Children()) ListNodes(child, depth + 1);
    _nodes[size_t(node)].end = int(_nodes.size());
}

}  // namespace Engine
