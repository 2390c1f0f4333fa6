#pragma once

#include <string>

#include "engine/scene/Type.h"

namespace Engine {

/// Thrown for mistakes in a text file under assets/. Lists them one per line, with file, line and what is
/// wrong.
class AssetError : public ErrorKind<AssetError> {
    using ErrorKind::ErrorKind;
};

/// Base class of data that is loaded from assets/ and shared by all of its users: pictures, meshes, sounds,
/// parameters. Parameter assets are read from text files that set the fields of their class.
class Asset {
  public:
    Asset() = default;
    virtual ~Asset() = default;
    Asset(const Asset&) = delete;
    Asset& operator=(const Asset&) = delete;

    static const Type& StaticType();
    virtual const Type& GetType() const { return StaticType(); }

    /// Returns the last part of the path, unless another name was set. Code derives paths, room properties
    /// and animator states from it.
    const std::string& Name() const { return _name; }
    void SetName(std::string name) { _name = std::move(name); }
    /// Returns the path under assets/, without the extension; empty if the asset was made in code.
    const std::string& Path() const { return _path; }

  protected:
    /// Called on the main thread when all fields have been read. If it loads other assets that are not
    /// available yet, it is called again later.
    virtual void WhenLoaded() {}

  private:
    friend class Assets;
    template <class>
    friend class TypeBuilder;
    std::string _name;
    std::string _path;
};

}  // namespace Engine
