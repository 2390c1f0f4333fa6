#include "engine/scene/Type.h"

#include <unordered_map>

namespace Engine {
namespace {

struct Table {
    std::vector<const Type*> all;
    std::unordered_multimap<std::string_view, const Type*> byName;
};

Table& Types() {
    static Table* const table = new Table;
    return *table;
}

}  // namespace

bool ValueType::HoldsReferences() const {
    if (reference) return true;
    if (element) return element->HoldsReferences();
    return record && !record().ReferenceFields().empty();
}

void Type::Register() {
    for (const Field& field : _fields) {
        if (field.type->HoldsReferences()) _referenceFields.push_back(field);
    }
    _index = uint32_t(Types().all.size());
    Types().all.push_back(this);
    // Only components and assets are found by name; records may share their names.
    if (_kind != Kind::Record) Types().byName.emplace(_name, this);
}

const Type* Type::Find(std::string_view name) {
    const size_t lastPart = name.rfind("::");
    const auto [first, last] =
        Types().byName.equal_range(lastPart == name.npos ? name : name.substr(lastPart + 2));
    const Type* found = nullptr;
    for (auto i = first; i != last; ++i) {
        const std::string_view full = i->second->_fullName;
        if (full == name) return i->second;
        if (lastPart != name.npos && !full.ends_with("::" + std::string(name))) continue;
        if (found)
            throw ArgumentError(found->_fullName + " and " + i->second->_fullName + " are both called " +
                                std::string(name));
        found = i->second;
    }
    return found;
}

const std::vector<const Type*>& Type::All() {
    return Types().all;
}

bool Type::IsA(const Type& other) const {
    for (const Type* type = this; type; type = type->_base) {
        if (type == &other) return true;
    }
    return false;
}

const Field* Type::FindField(std::string_view name) const {
    for (const Field& field : _fields) {
        if (field.name == name) return &field;
    }
    return nullptr;
}

void* Type::Create() const {
    if (!_create) throw InvalidOperationError(_name + " is abstract");
    return _create();
}

}  // namespace Engine
