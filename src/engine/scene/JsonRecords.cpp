#include "engine/scene/JsonRecords.h"

#include "engine/runtime/Text.h"

namespace Engine {
namespace {

using Kind = ValueType::Kind;

/// Returns the member names of a value that consists of floats.
std::string_view PartNames(Kind kind) {
    return kind == Kind::Color ? "rgba" : "xyzw";
}

size_t PartCount(const ValueType& type, const void* value) {
    return type.kind == Kind::Vector ? type.size(value) : 4;
}

[[noreturn]] void ThrowNotSupported(const ValueType& type) {
    const std::string what = type.reference ? "references to " + type.reference->targetName()
                             : type.asset   ? "references to " + type.asset->targetName()
                                            : "curves";
    throw NotSupportedError(what + " cannot be stored as JSON");
}

/// A null `value` is written as zero, false or empty.
Json ToJson(const ValueType& type, const void* value) {
    switch (type.kind) {
        case Kind::Bool:
            return value && *static_cast<const bool*>(value);
        case Kind::Integer:
        case Kind::Enum:
            return value ? type.integer->get(value) : 0;
        case Kind::Float:
            return value ? *static_cast<const float*>(value) : 0.0f;
        case Kind::Text:
            return value ? *static_cast<const std::string*>(value) : std::string();
        case Kind::OptionalText:
            return value ? static_cast<const std::optional<std::string>*>(value)->value_or("")
                         : std::string();
        case Kind::Vector:
        case Kind::Quaternion:
        case Kind::Color: {
            JsonMap parts;
            for (size_t i = 0; i < PartCount(type, value); i++) {
                parts.Add(std::string(1, PartNames(type.kind)[i]),
                          value ? static_cast<const float*>(value)[i] : 0.0f);
            }
            return parts;
        }
        case Kind::Record:
            return RecordToJson(type.record(), value);
        case Kind::SharedRecord:
            return RecordToJson(type.record(), value ? type.shared->get(value) : nullptr);
        case Kind::List: {
            JsonList items;
            const size_t count = value || !type.resize ? type.size(value) : 0;
            for (size_t i = 0; i < count; i++) {
                items.push_back(
                    ToJson(*type.element, value ? type.at(const_cast<void*>(value), i) : nullptr));
            }
            return items;
        }
        case Kind::Curve:
        case Kind::Reference:
        case Kind::Asset:
            ThrowNotSupported(type);
    }
    return nullptr;
}

void FromJson(const Json& json, const ValueType& type, void* value) {
    // Null means the same as a missing member.
    if (json.IsNull()) return;
    switch (type.kind) {
        case Kind::Bool:
            *static_cast<bool*>(value) = json.AsBool();
            break;
        case Kind::Integer:
        case Kind::Enum: {
            const int64_t number = json.AsInt64();
            if (number < type.integer->least || number > type.integer->most) {
                throw OverflowError(ToText(number) + " is out of range for its field");
            }
            type.integer->set(value, number);
            break;
        }
        case Kind::Float:
            *static_cast<float*>(value) = float(json.AsDouble());
            break;
        case Kind::Text:
            *static_cast<std::string*>(value) = json.AsText();
            break;
        case Kind::OptionalText:
            *static_cast<std::optional<std::string>*>(value) = json.AsText();
            break;
        case Kind::Vector:
        case Kind::Quaternion:
        case Kind::Color:
            for (size_t i = 0; i < PartCount(type, value); i++) {
                const Json* const part = json.AsMap().Find(PartNames(type.kind).substr(i, 1));
                if (part) static_cast<float*>(value)[i] = float(part->AsDouble());
            }
            break;
        case Kind::Record:
            RecordFromJson(json, type.record(), value);
            break;
        case Kind::SharedRecord:
            RecordFromJson(json, type.record(), type.shared->make(value));
            break;
        case Kind::List: {
            const JsonList& items = json.AsList();
            if (type.resize) {
                type.resize(value, 0);
                type.resize(value, items.size());
            } else if (items.size() != type.size(value)) {
                throw ArgumentError("a list must have " + ToText(type.size(value)) + " items, not " +
                                    ToText(items.size()));
            }
            for (size_t i = 0; i < items.size(); i++) FromJson(items[i], *type.element, type.at(value, i));
            break;
        }
        case Kind::Curve:
        case Kind::Reference:
        case Kind::Asset:
            ThrowNotSupported(type);
    }
}

}  // namespace

Json RecordToJson(const Type& type, const void* record) {
    JsonMap members;
    for (const Field& field : type.Fields()) {
        members.Add(std::string(field.name), ToJson(*field.type, record ? field.In(record) : nullptr));
    }
    return members;
}

void RecordFromJson(const Json& json, const Type& type, void* record) {
    const JsonMap& members = json.AsMap();
    for (const Field& field : type.Fields()) {
        if (const Json* const member = members.Find(field.name))
            FromJson(*member, *field.type, field.In(record));
    }
}

}  // namespace Engine
