#pragma once

#include <chrono>
#include <filesystem>
#include <memory>
#include <optional>
#include <string>

namespace Engine {

/// Where a desktop keeps the passwords of its user. He may have locked them, and is asked for the key then: a
/// call can take as long as he likes. CredentialStore makes them on threads of their own, one at a time.
class DesktopPasswords {
  public:
    virtual ~DesktopPasswords() = default;
    /// None when there is no such entry, or when it cannot be read now.
    virtual std::optional<std::string> Read(const std::string& folder, const std::string& name) = 0;
    /// Whether there is one, readable or not. The user is not asked.
    virtual bool Has(const std::string& folder, const std::string& name) = 0;
    /// Whether it was kept.
    virtual bool Write(const std::string& folder, const std::string& name, const std::string& text) = 0;

    /// The desktop's secret service, if there may be one.
    static std::shared_ptr<DesktopPasswords> Current();
};

/// Keeps the player's account from one run to the next, never in clear text: with the desktop's passwords, or
/// in a sealed file whose key lies in a second file while the desktop does not take it. Both belong to the
/// user alone.
///
/// Every data folder has entries of its own.
class CredentialStore {
  public:
    /// Without a desktop everything is in the file.
    explicit CredentialStore(std::filesystem::path folder, std::shared_ptr<DesktopPasswords> desktop = {});

    /// None when there is no such entry, or when it cannot be read: perhaps it can be later.
    std::optional<std::string> Read(const std::string& name) const;
    /// Whether there is one, as far as anybody can say, readable or not.
    bool Has(const std::string& name) const;
    /// It is kept when this returns; FileError when it could not be.
    void Write(const std::string& name, const std::string& text) const;

    /// That of the device's data folder.
    static CredentialStore Current();
    /// With whose passwords that one keeps its entries; none for the file.
    static void SetDesktop(std::shared_ptr<DesktopPasswords> desktop);

    /// How long the desktop may keep the game waiting.
    static inline std::chrono::milliseconds Patience{3000};

  private:
    std::filesystem::path _folder;
    std::shared_ptr<DesktopPasswords> _desktop;
};

}  // namespace Engine
