#pragma once

#include <chrono>
#include <filesystem>
#include <memory>
#include <optional>
#include <string>

namespace Engine {

/// The user's password store on a desktop. If it is locked, the desktop asks the user to unlock it, so a call
/// can take as long as the user likes. CredentialStore makes the calls on separate threads, at most one to
/// each method at a time.
class DesktopPasswords {
  public:
    virtual ~DesktopPasswords() = default;
    /// Returns nullopt if there is no such entry, or if it cannot be read now.
    virtual std::optional<std::string> Read(const std::string& folder, const std::string& name) = 0;
    /// Whether there is such an entry, readable or not. Doesn't ask the user.
    virtual bool Has(const std::string& folder, const std::string& name) = 0;
    /// Returns whether the entry was stored.
    virtual bool Write(const std::string& folder, const std::string& name, const std::string& text) = 0;

    /// Returns access to the desktop's secret service, or null if there is no session bus to reach it.
    static std::shared_ptr<DesktopPasswords> Current();
};

/// Stores the player's account between runs, never in plain text: in the desktop's password store or, while
/// the desktop does not accept it, in an encrypted file whose key is in a second file. Only the user can read
/// these two files.
///
/// Every data folder has its own entries.
class CredentialStore {
  public:
    /// Without a desktop, everything is in the file.
    explicit CredentialStore(std::filesystem::path folder, std::shared_ptr<DesktopPasswords> desktop = {});

    /// Returns nullopt if there is no such entry, or if it cannot be read. It may be readable later.
    std::optional<std::string> Read(const std::string& name) const;
    /// Whether there is such an entry, readable or not, as far as that can be determined.
    bool Has(const std::string& name) const;
    /// The entry is stored when this returns. Throws FileError if that fails.
    void Write(const std::string& name, const std::string& text) const;

    /// Returns the store of the device's data folder.
    static CredentialStore Current();
    /// Sets the password store that Current uses; null for the file.
    static void SetDesktop(std::shared_ptr<DesktopPasswords> desktop);

    /// The longest time that one call waits for the desktop.
    static inline std::chrono::milliseconds DesktopTimeout{3000};

  private:
    std::filesystem::path _folder;
    std::shared_ptr<DesktopPasswords> _desktop;
};

}  // namespace Engine
