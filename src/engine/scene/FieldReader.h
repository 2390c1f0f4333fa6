#pragma once

#include <string>

#include "engine/scene/SceneObject.h"
#include "engine/scene/TextFile.h"
#include "engine/scene/Type.h"

namespace Engine {

/// Sets fields to what a text file says, each as its type asks. What does not fit is added to the file's
/// mistakes and leaves the field as it was. docs/scene-files.md says how each kind of value is written.
class FieldReader {
  public:
    explicit FieldReader(TextFile& file) : _file(file) {}
    virtual ~FieldReader() = default;

    /// A map of fields by name, or a list with the values of the first fields in their order. `object` is the
    /// start of a record, component or asset of exactly that type.
    void ReadFields(const Type& type, void* object, const TextValue& value);
    /// The field that the value's key names.
    void ReadMember(const Type& type, void* object, const TextValue& value);
    /// One field; `name` is only for messages.
    void Read(const ValueType& type, void* field, const TextValue& value, std::string_view name);

    /// Each "$name" in a text stands for this; an asset's values name its own pictures and sounds that way.
    void SetOwnName(std::string name) { _ownName = std::move(name); }

  protected:
    /// The object of the same file that a reference means, if there is one.
    virtual Ref<SceneObject> FindObject(const TextValue& reference) { return nullptr; }

    TextFile& _file;

  private:
    bool ReadNumbers(const TextValue& value, float* numbers, size_t count);
    bool ReadColor(const TextValue& value, Color& color);
    bool ReadCurve(const TextValue& value, Curve& curve);
    void ReadList(const ValueType& type, void* field, const TextValue& value, std::string_view name);
    void ReadReference(const ValueType& type, void* field, const TextValue& value, std::string_view name);
    void ReadAsset(const ValueType& type, void* field, const TextValue& value, std::string_view name);
    /// `search` returns what is wrong, or nothing.
    template <class Search>
    void TryToFind(const TextValue& value, std::string_view name, const Search& search);
    std::string TextOf(const TextValue& value) const;
    std::string PathOf(const TextValue& value) const;
    void AddMistake(const TextValue& value, std::string_view name, std::string_view expected);

    std::string _ownName;
};

/// Sets a reference to an object, or to the first component on it that fits; false when there is none.
bool SetReference(const ValueType& type, void* field, const Ref<SceneObject>& object);

}  // namespace Engine
