#pragma once

#include "tarnwick/core/JsonStore.h"

namespace Vornhelm::Tarnwick {

/// Stores records in the player's files on the backend, which follow the player to another device. Reading
/// returns what was loaded when the session started or written since, and finds nothing between sessions.
class RemoteJsonStore : public IJsonStore {
  public:
    std::string ReadText(const std::string& key) const override;
    /// Does not wait for the server. Failures are logged, apart from a broken connection.
    Routine WriteTextRoutine(std::string key, std::string json) override;

    /// Ends when the server has the record. Throws BrannicClientException if there is no backend client.
    template <class T>
    Task<> WriteAsync(const std::string& key, const T& value) {
        return WriteTextAsync(key, ToJson(value).Write());
    }
    Task<> WriteTextAsync(const std::string& key, const std::string& json);
};

}  // namespace Vornhelm::Tarnwick
