#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/Asset.h"

namespace Engine {

/// One value in a text file.
struct TextValue {
    enum class Kind : unsigned char { None, Text, List, Map };

    std::string key;  // of a member of a map
    std::string text;
    std::vector<TextValue> items;  // of a list or map, in the order of the file
    int line = 0;
    Kind kind = Kind::None;

    /// Returns the member of a map with this name, or null.
    const TextValue* Find(std::string_view name) const;
    /// Returns a description for messages, such as "a map" or "'fast'".
    std::string Describe() const;
};

/// A YAML file as a tree, and the mistakes that its readers find in it. They are collected so that one run
/// shows all of them.
class TextFile {
  public:
    /// Throws AssetError if the text is not valid YAML.
    TextFile(std::string path, std::string_view text);
    /// Reads the file from disk. Throws ResourceNotFoundError if there is no such file.
    explicit TextFile(const std::string& path);

    const std::string& Path() const { return _path; }
    const TextValue& Root() const { return _root; }

    void AddMistake(const TextValue& at, const std::string& what);
    /// Throws an AssetError with all mistakes since the last call, sorted by line, if there are any.
    void ThrowMistakes();

  private:
    struct Mistake {
        int line;
        std::string what;
        bool operator==(const Mistake&) const = default;
    };

    std::string _path;
    TextValue _root;
    std::vector<Mistake> _mistakes;
};

/// Returns "; did you mean 'Dialog'?", or an empty string if no known name is similar.
std::string DidYouMean(std::string_view wrong, const std::vector<std::string_view>& known);

}  // namespace Engine
