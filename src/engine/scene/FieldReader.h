#pragma once

#include <string>

#include "engine/scene/SceneObject.h"
#include "engine/scene/TextFile.h"
#include "engine/scene/Type.h"

namespace Engine {

/// Sets fields to the values in a text file, converted to each field's type. A value that does not fit is
/// added to the file's mistakes instead. See docs/scene-files.md for the format of each kind of value.
class FieldReader {
  public:
    explicit FieldReader(TextFile& file) : _file(file) {}
    virtual ~FieldReader() = default;

    /// Reads a map of fields by name, or a list with the values of the first fields in order. `object` points
    /// to the start of a record, component or asset of exactly that type.
    void ReadFields(const Type& type, void* object, const TextValue& value);
    /// Reads the field that the value's key names.
    void ReadMember(const Type& type, void* object, const TextValue& value);
    /// Reads one field; `name` is only used in messages.
    void Read(const ValueType& type, void* field, const TextValue& value, std::string_view name);

    /// Sets what replaces "$name" in texts. Assets use it to refer to their own pictures and sounds.
    void SetOwnName(std::string name) { _ownName = std::move(name); }

  protected:
    /// Returns the object in the same file that a reference names, if there is one.
    virtual Ref<SceneObject> FindObject(const TextValue& reference) { return nullptr; }

    TextFile& _file;

  private:
    bool ReadNumbers(const TextValue& value, float* numbers, size_t count);
    bool ReadColor(const TextValue& value, Color& color);
    bool ReadCurve(const TextValue& value, Curve& curve);
    void ReadList(const ValueType& type, void* field, const TextValue& value, std::string_view name);
    void ReadReference(const ValueType& type, void* field, const TextValue& value, std::string_view name);
    void ReadAsset(const ValueType& type, void* field, const TextValue& value, std::string_view name);
    /// `search` returns what is wrong, or an empty string.
    template <class Search>
    void TryToFind(const TextValue& value, std::string_view name, const Search& search);
    std::string TextOf(const TextValue& value) const;
    std::string PathOf(const TextValue& value) const;
    void AddMistake(const TextValue& value, std::string_view name, std::string_view expected);

    std::string _ownName;
};

/// Points a reference at an object, or at the first component on it that fits. Returns false if nothing fits.
bool SetReference(const ValueType& type, void* field, const Ref<SceneObject>& object);

}  // namespace Engine
