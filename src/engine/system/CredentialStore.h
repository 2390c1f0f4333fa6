#pragma once

#include <filesystem>
#include <optional>
#include <string>

namespace Engine {

/// Keeps the player's account from one run to the next, never in clear text: in the desktop's secret service
/// where one runs, else in a sealed file whose key lies in a second file. Both belong to the user alone.
///
/// Every data folder has entries of its own.
class CredentialStore {
  public:
    enum class Place { SecretServiceOrFile, File };
    explicit CredentialStore(std::filesystem::path folder, Place place = Place::SecretServiceOrFile);

    /// None when nothing was written, or when it cannot be read any more; the latter is recorded.
    std::optional<std::string> Read(const std::string& name) const;
    /// It is kept when this returns; FileError when it could not be.
    void Write(const std::string& name, const std::string& text) const;

    /// That of the device's data folder.
    static CredentialStore Current();
    /// Where that one keeps its entries.
    static void SetPlace(Place place);

  private:
    std::filesystem::path _folder;
    Place _place;
};

}  // namespace Engine
