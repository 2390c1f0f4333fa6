#pragma once

#include <string>

#include "engine/scene/Type.h"

namespace Engine {

/// Mistakes in a file below assets/: one line for each, with file, line and what is wrong.
class AssetError : public ErrorKind<AssetError> {
    using ErrorKind::ErrorKind;
};

/// Base of all that is loaded from assets/ and shared by everyone who names it: pictures, meshes, sounds,
/// parameters. Parameter assets are text files with the fields of their class.
class Asset {
  public:
    Asset() = default;
    virtual ~Asset() = default;
    Asset(const Asset&) = delete;
    Asset& operator=(const Asset&) = delete;

    static const Type& StaticType();
    virtual const Type& GetType() const { return StaticType(); }

    /// The file's name without folder and ending. Code builds paths, room properties and animator states
    /// from it.
    const std::string& Name() const { return _name; }
    void SetName(std::string name) { _name = std::move(name); }
    /// The path by which it is found below assets/, without the ending; empty when it was made by code.
    const std::string& Path() const { return _path; }

  protected:
    /// All fields have been read. Runs on the main thread; again, if other assets that it loads were not
    /// there yet.
    virtual void WhenLoaded() {}

  private:
    friend class Assets;
    template <class>
    friend class TypeBuilder;
    std::string _name;
    std::string _path;
};

}  // namespace Engine
