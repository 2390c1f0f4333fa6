#pragma once

#include <string>
#include <vector>

#include "engine/runtime/Error.h"
#include "engine/runtime/Text.h"

namespace Vornhelm::Tarnwick {

/// The fields of one of the service's short texts, by position. Throws ArgumentError if there are too few
/// fields, or if a number is invalid.
class RecordFields {
  public:
    RecordFields(std::string_view kind, std::string_view text, std::string_view separator, size_t minCount)
        : _kind(kind), _fields(Engine::Split(text, separator)) {
        if (_fields.size() < minCount) Fail();
    }

    const std::string& Text(size_t index) const { return _fields[index]; }
    template <class T>
    T Number(size_t index) const {
        const auto number = Engine::TryParse<T>(_fields[index]);
        if (!number) Fail();
        return *number;
    }

  private:
    // Don't quote the text: it may be private.
    [[noreturn]] void Fail() const {
        throw Engine::ArgumentError("the service has sent a malformed " + _kind);
    }

    std::string _kind;
    std::vector<std::string> _fields;
};

}  // namespace Vornhelm::Tarnwick
