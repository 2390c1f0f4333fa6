#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "engine/runtime/Enum.h"
#include "engine/runtime/Ref.h"
#include "engine/scene/AssetRef.h"

/// The table of types: every component, asset and record lists its stored fields once. Scene files, copies,
/// parameter assets and JSON records all rely on it.
///
/// In the header, inside the class:          In its .cpp file:
///
///     class Door : public Component {           FIELDS(Door, _speed, _handle)
///         REFLECTED(Door, Component)
///         float _speed = 1;
///         Ref<Handle> _handle;
///     };
///
/// A record uses RECORD(Point) instead of REFLECTED. A class template with fields uses
/// REFLECTED_TEMPLATE(Self, Base, fields...) and needs no .cpp file.

namespace Engine {

class Asset;
class Component;
class Curve;
class SceneObject;
class Type;

/// How a C++ type is stored: the kind of value, and the operations for that kind. The comments after the
/// kinds name the members that they use, or describe the stored form.
struct ValueType {
    enum class Kind {
        Bool,
        Integer,  // integer
        Float,
        Enum,  // integer, names
        Text,
        OptionalText,
        Vector,      // size() floats in a row
        Quaternion,  // three angles in text files, x, y, z and w in JSON
        Color,
        Curve,
        Record,        // record
        SharedRecord,  // record, shared: a std::shared_ptr, which may be null
        List,          // element, size, resize, at; arrays have a fixed size
        Reference,     // reference
        Asset,         // asset
    };

    Kind kind;
    void (*copy)(void* to, const void* from);

    struct Integer {
        int64_t least;
        int64_t most;
        int64_t (*get)(const void*);
        void (*set)(void*, int64_t);
    };
    const Integer* integer = nullptr;
    const EnumTable* names = nullptr;

    const Type& (*record)() = nullptr;
    struct Shared {
        void* (*get)(const void*);
        void* (*make)(void*);  // replaces the record with a new one
        void (*clear)(void*);
    };
    const Shared* shared = nullptr;

    const ValueType* element = nullptr;
    size_t (*size)(const void*) = nullptr;
    void (*resize)(void*, size_t) = nullptr;  // null for fixed sizes
    void* (*at)(void*, size_t) = nullptr;

    /// References to scene objects, components and interfaces.
    struct Reference {
        std::string (*targetName)();
        Object* (*get)(const void*);
        /// Returns false if the object is not of the target type. A null object clears the field.
        bool (*set)(void*, Object*);
    };
    const Reference* reference = nullptr;
    bool HoldsReferences() const;

    struct AssetReference {
        std::string (*targetName)();
        const Type& (*type)();
        std::shared_ptr<Asset> (*get)(const void*);
        bool (*set)(void*, const std::shared_ptr<Asset>&);
    };
    const AssetReference* asset = nullptr;
};

struct Field {
    std::string_view name;
    size_t offset;  // from the start of the whole object
    const ValueType* type;

    void* In(void* object) const { return static_cast<char*>(object) + offset; }
    const void* In(const void* object) const { return static_cast<const char*>(object) + offset; }
};

/// One registered class.
class Type {
  public:
    enum class Kind { Component, Asset, Record };

    /// Finds a component or asset type by its name in the code. Outer namespaces may be left out if the name
    /// stays unambiguous: "Controls::PlayerStatsView". Returns null if none matches. Throws ArgumentError if
    /// several do.
    static const Type* Find(std::string_view name);
    static const std::vector<const Type*>& All();

    Kind GetKind() const { return _kind; }
    const std::string& Name() const { return _name; }
    const std::string& FullName() const { return _fullName; }
    const std::type_info& Info() const { return *_info; }
    /// Returns the registered class that it derives from, or null.
    const Type* Base() const { return _base; }
    bool IsA(const Type& other) const;

    /// Returns all stored fields, those of the base classes first.
    const std::vector<Field>& Fields() const { return _fields; }
    const Field* FindField(std::string_view name) const;
    /// Returns the fields that may hold references to objects, directly or inside lists and records.
    const std::vector<Field>& ReferenceFields() const { return _referenceFields; }

    bool IsAbstract() const { return !_create; }
    /// Creates a Component, an Asset or a record, depending on `Kind`.
    void* Create() const;

    /// Which of these hooks the class overrides, so that the others need no calls.
    struct Hooks {
        bool start = false;
        bool frame = false;
        bool lateFrame = false;
        bool physicsStep = false;
    };
    const Hooks& OverriddenHooks() const { return _hooks; }
    /// Returns a small unique number, for tables indexed by type.
    uint32_t Index() const { return _index; }

  private:
    template <class T>
    friend class TypeBuilder;
    void Register();

    Kind _kind = Kind::Record;
    std::string _name;
    std::string _fullName;
    const std::type_info* _info = nullptr;
    const Type* _base = nullptr;
    std::vector<Field> _fields;
    std::vector<Field> _referenceFields;
    void* (*_create)() = nullptr;
    Hooks _hooks;
    uint32_t _index = 0;
};

/// Returns the storage description of a C++ type.
template <class T>
const ValueType& ValueTypeOf();

}  // namespace Engine

#include "engine/scene/TypeBuilder.h"
