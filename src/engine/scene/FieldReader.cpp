#include "engine/scene/FieldReader.h"

#include <cmath>
#include <limits>

#include "engine/math/Quaternion.h"
#include "engine/runtime/Text.h"
#include "engine/scene/BackgroundLoading.h"
#include "engine/scene/Palette.h"

namespace Engine {
namespace {

using Kind = ValueType::Kind;
using Text = TextValue::Kind;

std::optional<bool> ParseBool(std::string_view text) {
    if (text == "yes" || text == "true" || text == "on") return true;
    if (text == "no" || text == "false" || text == "off") return false;
    return std::nullopt;
}

/// Computes the tangents that the file leaves out, which are NaN at first.
void SmoothTangents(std::vector<CurveKey>& keys) {
    std::vector<float> steps;
    for (size_t i = 1; i < keys.size(); ++i) {
        const float span = keys[i].time - keys[i - 1].time;
        steps.push_back(span > 0 ? (keys[i].value - keys[i - 1].value) / span : 0);
    }
    const auto inner = [&](size_t i) {
        // The harmonic mean never overshoots; at a peak the curve is level.
        const float before = steps[i - 1], after = steps[i];
        return before * after > 0 ? 2 * before * after / (before + after) : 0;
    };
    const auto tangent = [&](size_t i) {
        if (steps.empty()) return 0.0f;
        if (steps.size() == 1) return steps[0];
        if (i == 0) return (3 * steps[0] - inner(1)) / 2;
        if (i == steps.size()) return (3 * steps[i - 1] - inner(i - 1)) / 2;
        return inner(i);
    };
    for (size_t i = 0; i < keys.size(); ++i) {
        if (std::isnan(keys[i].inTangent)) keys[i].inTangent = tangent(i);
        if (std::isnan(keys[i].outTangent)) keys[i].outTangent = tangent(i);
    }
}

std::vector<std::string_view> NamesOf(const std::vector<Field>& fields) {
    std::vector<std::string_view> names;
    for (const Field& field : fields) names.push_back(field.name);
    return names;
}

std::vector<std::string_view> NamesOf(const EnumTable& table) {
    std::vector<std::string_view> names;
    for (const EnumTable::Member& member : table.Members()) names.push_back(member.name);
    return names;
}

}  // namespace

// --- Records ---

void FieldReader::ReadFields(const Type& type, void* object, const TextValue& value) {
    const std::vector<Field>& fields = type.Fields();
    if (value.kind == Text::None) return;
    if (value.kind == Text::Text) {
        _file.AddMistake(value, type.Name() + " takes a map of fields, not " + value.Describe());
    } else if (value.kind == Text::List) {
        if (value.items.size() > fields.size()) {
            _file.AddMistake(value, type.Name() + " has only " + ToText(fields.size()) + " fields, not " +
                                        ToText(value.items.size()));
            return;
        }
        for (size_t i = 0; i < value.items.size(); ++i) {
            Read(*fields[i].type, fields[i].In(object), value.items[i], fields[i].name);
        }
    } else {
        for (const TextValue& item : value.items) ReadMember(type, object, item);
    }
}

void FieldReader::ReadMember(const Type& type, void* object, const TextValue& value) {
    if (const Field* field = type.FindField(value.key)) {
        Read(*field->type, field->In(object), value, field->name);
    } else {
        _file.AddMistake(value, type.Name() + " has no field '" + value.key + "'" +
                                    DidYouMean(value.key, NamesOf(type.Fields())));
    }
}

// --- One value ---

void FieldReader::Read(const ValueType& type, void* field, const TextValue& value, std::string_view name) {
    switch (type.kind) {
        case Kind::Bool:
            if (const auto flag = ParseBool(value.text)) {
                *static_cast<bool*>(field) = *flag;
            } else {
                AddMistake(value, name, "yes or no");
            }
            break;
        case Kind::Integer: {
            const auto number = TryParse<int64_t>(value.text);
            if (number && *number >= type.integer->least && *number <= type.integer->most) {
                type.integer->set(field, *number);
            } else {
                AddMistake(value, name,
                           "a whole number from " + ToText(type.integer->least) + " to " +
                               ToText(type.integer->most));
            }
            break;
        }
        case Kind::Enum: {
            if (const EnumTable::Member* member = type.names->Find(value.text, false)) {
                type.integer->set(field, member->number);
            } else {
                _file.AddMistake(value, std::string(name) + " cannot be " + value.Describe() +
                                            DidYouMean(value.text, NamesOf(*type.names)));
            }
            break;
        }
        case Kind::Float:
            if (!ReadNumbers(value, static_cast<float*>(field), 1)) AddMistake(value, name, "a number");
            break;
        case Kind::Text:
            if (value.kind == Text::None || value.kind == Text::Text) {
                *static_cast<std::string*>(field) = TextOf(value);
            } else {
                AddMistake(value, name, "text");
            }
            break;
        case Kind::OptionalText:
            if (value.kind == Text::None) {
                static_cast<std::optional<std::string>*>(field)->reset();
            } else if (value.kind == Text::Text) {
                *static_cast<std::optional<std::string>*>(field) = TextOf(value);
            } else {
                AddMistake(value, name, "text");
            }
            break;
        case Kind::Vector: {
            const size_t size = type.size(field);
            if (!ReadNumbers(value, static_cast<float*>(field), size)) {
                AddMistake(value, name, "a list of " + ToText(size) + " numbers");
            }
            break;
        }
        case Kind::Quaternion: {
            Vector3 angles;
            if (ReadNumbers(value, &angles.x, 3)) {
                *static_cast<Quaternion*>(field) = Quaternion::Euler(angles);
            } else {
                AddMistake(value, name, "three angles in degrees");
            }
            break;
        }
        case Kind::Color:
            // An unquoted # after a space starts a comment, which leaves no value.
            if (value.kind == Text::None) {
                AddMistake(value, name, "a colour, written without # or in quotes");
            } else if (!ReadColor(value, *static_cast<Color*>(field))) {
                AddMistake(value, name, "a colour such as 4FA3E0, or a name from Palette.yaml");
            }
            break;
        case Kind::Curve:
            if (!ReadCurve(value, *static_cast<Curve*>(field))) {
                AddMistake(value, name, "a curve such as [[0, 1], [0.3, 0.35]]");
            }
            break;
        case Kind::Record:
            ReadFields(type.record(), field, value);
            break;
        case Kind::SharedRecord:
            if (value.kind == Text::None) {
                type.shared->clear(field);
            } else {
                ReadFields(type.record(), type.shared->make(field), value);
            }
            break;
        case Kind::List:
            ReadList(type, field, value, name);
            break;
        case Kind::Reference:
            ReadReference(type, field, value, name);
            break;
        case Kind::Asset:
            ReadAsset(type, field, value, name);
            break;
    }
}

void FieldReader::AddMistake(const TextValue& value, std::string_view name, std::string_view expected) {
    _file.AddMistake(value,
                     std::string(name) + " must be " + std::string(expected) + ", not " + value.Describe());
}

/// Reads a list of `count` numbers, or a single number for all of them.
bool FieldReader::ReadNumbers(const TextValue& value, float* numbers, size_t count) {
    float parsed[4];
    if (value.kind == Text::Text) {
        const auto number = TryParse<float>(value.text);
        if (!number) return false;
        std::fill_n(parsed, count, *number);
    } else {
        if (value.kind != Text::List || value.items.size() != count || count == 1) return false;
        for (size_t i = 0; i < count; ++i) {
            const auto number = TryParse<float>(value.items[i].text);
            if (!number) return false;
            parsed[i] = *number;
        }
    }
    std::copy_n(parsed, count, numbers);
    return true;
}

bool FieldReader::ReadColor(const TextValue& value, Color& color) {
    if (value.kind != Text::Text) return false;
    std::string name = value.text;
    std::optional<float> opacity;
    if (const size_t space = name.find(' '); space != name.npos && name.ends_with('%')) {
        opacity = TryParse<float>(std::string_view(name).substr(space, name.size() - space - 1));
        if (!opacity) return false;
        name.resize(space);
    }
    std::optional<Color> found = Color::TryParse(name.starts_with('#') ? name : "#" + name);
    if (!found) found = Palette::Find(name);
    if (!found) return false;
    color = opacity ? found->WithAlpha(*opacity / 100) : *found;
    return true;
}

bool FieldReader::ReadCurve(const TextValue& value, Curve& curve) {
    if (const auto constant = TryParse<float>(value.text)) {
        curve = Curve::Constant(*constant);
        return true;
    }
    if (value.kind != Text::List) return value.kind == Text::None;
    std::vector<CurveKey> keys;
    for (const TextValue& item : value.items) {
        const float missing = std::numeric_limits<float>::quiet_NaN();
        float numbers[4] = {0, 0, missing, missing};
        const size_t count = item.items.size();
        if (count < 2 || count > 4 || !ReadNumbers(item, numbers, count)) return false;
        if (count == 3) numbers[3] = numbers[2];
        if (!keys.empty() && numbers[0] < keys.back().time) return false;
        keys.push_back({numbers[0], numbers[1], numbers[2], numbers[3]});
    }
    SmoothTangents(keys);
    curve = Curve(std::move(keys));
    return true;
}

void FieldReader::ReadList(const ValueType& type, void* field, const TextValue& value,
                           std::string_view name) {
    if (value.kind != Text::List && value.kind != Text::None) return AddMistake(value, name, "a list");
    const size_t count = value.items.size();
    if (type.resize) {
        type.resize(field, 0);  // so that elements don't keep earlier values
        type.resize(field, count);
    } else if (count != type.size(field)) {
        return AddMistake(value, name, "a list of " + ToText(type.size(field)));
    }
    for (size_t i = 0; i < count; ++i) Read(*type.element, type.at(field, i), value.items[i], name);
}

// --- References ---

bool SetReference(const ValueType& type, void* field, const Ref<SceneObject>& object) {
    if (type.reference->set(field, object.Get())) return true;
    for (const Ref<Component>& component : object->GetComponents<Component>()) {
        if (type.reference->set(field, component.Get())) return true;
    }
    return false;
}

void FieldReader::ReadReference(const ValueType& type, void* field, const TextValue& value,
                                std::string_view name) {
    if (value.kind == Text::None) {
        type.reference->set(field, nullptr);
        return;
    }
    if (value.kind != Text::Text) return AddMistake(value, name, "the name of an object or template");
    TryToFind(value, name, [&]() -> std::string {
        Ref<SceneObject> object = FindObject(value);
        if (object.IsEmpty()) object = Assets::Load<SceneObject>(PathOf(value));
        if (object.IsEmpty()) return "there is no object or template " + value.Describe();
        if (SetReference(type, field, object)) return {};
        return value.Describe() + " has no " + type.reference->targetName();
    });
}

void FieldReader::ReadAsset(const ValueType& type, void* field, const TextValue& value,
                            std::string_view name) {
    if (value.kind == Text::None) {
        type.asset->set(field, nullptr);
        return;
    }
    if (value.kind != Text::Text) return AddMistake(value, name, "the path of an asset");
    TryToFind(value, name, [&]() -> std::string {
        const std::string path = PathOf(value);
        const std::shared_ptr<Asset> asset = Assets::Load(path, type.asset->type());
        if (asset && type.asset->set(field, asset)) return {};
        return "there is no " + type.asset->targetName() + " '" + path + "'";
    });
}

template <class Search>
void FieldReader::TryToFind(const TextValue& value, std::string_view name, const Search& search) {
    std::string mistake;
    try {
        mistake = search();
    } catch (const Error& error) {
        mistake = error.Message();
    }
    // While files are still being read, many things cannot be found yet; the attempt will be repeated.
    if (mistake.empty() || BackgroundLoading::MissingCount() > 0) return;
    _file.AddMistake(value, std::string(name) + ": " + mistake);
}

std::string FieldReader::TextOf(const TextValue& value) const {
    return _ownName.empty() || value.text.find('$') == std::string::npos
               ? value.text
               : Replace(value.text, "$name", _ownName);
}

/// Resolves "./" to the folder of the file itself.
std::string FieldReader::PathOf(const TextValue& value) const {
    std::string path = TextOf(value);
    if (!path.starts_with("./")) return path;
    const std::string& file = _file.Path();
    const size_t start = Assets::Folder().size() + 1;
    const size_t end = file.rfind('/') + 1;
    return (end > start ? file.substr(start, end - start) : "") + path.substr(2);
}

}  // namespace Engine
