#pragma once

#include <string>
#include <vector>

#include "engine/data/Json.h"
#include "servers/store/Change.h"

namespace Servers {

/// A client has sent something that makes no sense. The error's text never quotes it.
class BadMessage : public Engine::ErrorKind<BadMessage> {
    using ErrorKind::ErrorKind;
};

/// Reads what a client has sent. Throws BadMessage if a field is missing, has the wrong type or exceeds the
/// limits.
class MessageFields {
  public:
    explicit MessageFields(const Engine::JsonMap& message) : _message(message) {}

    bool Has(const char* key) const { return _message.Contains(key); }
    /// Lengths are in characters.
    std::string Text(const char* key, std::size_t most, std::size_t least = 0) const;
    /// Rejects empty texts, line breaks and other control characters.
    std::string Line(const char* key, std::size_t most) const;
    int Number(const char* key, int least, int most) const;
    AccountId Player(const char* key) const;
    /// The region, '%' and the room.
    std::string Room(const char* key) const;
    std::vector<int> Numbers(const char* key, std::size_t most) const;
    const Engine::Json& Value(const char* key) const;

    static std::string TextOf(const Engine::Json& value, std::size_t most);
    static int NumberOf(const Engine::Json& value, int least, int most);
    static std::vector<int> NumbersOf(const Engine::Json& value, std::size_t most);

  private:
    const Engine::JsonMap& _message;
};

}  // namespace Servers
