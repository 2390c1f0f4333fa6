#include "engine/system/CredentialStore.h"

#include <libsecret/secret.h>
#include <sodium.h>

#include <atomic>
#include <cstdlib>
#include <future>
#include <thread>

#include "engine/data/Files.h"
#include "engine/data/Json.h"
#include "engine/runtime/Journal.h"
#include "engine/runtime/Text.h"
#include "engine/system/Device.h"

namespace Engine {
namespace {

// --- The desktop's secret service ---

const SecretSchema& Schema() {
    static const SecretSchema* schema =
        secret_schema_new("tarnwick.account", SECRET_SCHEMA_NONE, "folder", SECRET_SCHEMA_ATTRIBUTE_STRING,
                          "name", SECRET_SCHEMA_ATTRIBUTE_STRING, nullptr);
    return *schema;
}

/// Without a session bus the library would try to start one.
bool HasSessionBus() {
    if (std::getenv("DBUS_SESSION_BUS_ADDRESS")) return true;
    const char* runtime = std::getenv("XDG_RUNTIME_DIR");
    return runtime && std::filesystem::exists(std::filesystem::path(runtime) / "bus");
}

/// Whether a call to the secret service succeeded. It is not an error if none is running or the player keeps
/// it locked: the file is used instead.
bool Succeeded(GError* error) {
    if (!error) return true;
    g_error_free(error);
    return false;
}

class SecretService : public DesktopPasswords {
  public:
    std::optional<std::string> Read(const std::string& folder, const std::string& name) override {
        GError* error = nullptr;
        gchar* found = secret_password_lookup_sync(&Schema(), nullptr, &error, "folder", folder.c_str(),
                                                   "name", name.c_str(), nullptr);
        if (!Succeeded(error) || !found) return std::nullopt;
        std::string text = found;
        secret_password_free(found);
        return text;
    }

    bool Has(const std::string& folder, const std::string& name) override {
        GError* error = nullptr;
        GList* found = secret_password_search_sync(&Schema(), SECRET_SEARCH_NONE, nullptr, &error, "folder",
                                                   folder.c_str(), "name", name.c_str(), nullptr);
        const bool isThere = Succeeded(error) && found;
        g_list_free_full(found, g_object_unref);
        return isThere;
    }

    bool Write(const std::string& folder, const std::string& name, const std::string& text) override {
        GError* error = nullptr;
        const bool isKept = secret_password_store_sync(&Schema(), SECRET_COLLECTION_DEFAULT, "Tarnwick",
                                                       text.c_str(), nullptr, &error, "folder",
                                                       folder.c_str(), "name", name.c_str(), nullptr);
        return Succeeded(error) && isKept;
    }
};

/// Makes a call to the desktop. Returns nullopt if the desktop does not answer in time or still owes the
/// answer to an earlier call of the same method: it may be waiting for its user while the game goes on.
template <class Call>
auto CallWithTimeout(Call call) -> std::optional<std::invoke_result_t<Call>> {
    static std::atomic<bool> isAsking = false;
    if (isAsking.exchange(true)) return std::nullopt;
    std::packaged_task<std::invoke_result_t<Call>()> task([call = std::move(call)] {
        auto answer = call();
        isAsking = false;
        return answer;
    });
    auto answer = task.get_future();
    std::thread(std::move(task)).detach();
    if (answer.wait_for(CredentialStore::DesktopTimeout) != std::future_status::ready) return std::nullopt;
    return answer.get();
}

// --- The encrypted file: a random number, then the entries as encrypted JSON ---

class SealedFile {
  public:
    explicit SealedFile(const std::filesystem::path& folder)
        : _file(folder / "account"), _keyFile(folder / "account.key") {
        if (sodium_init() < 0) throw InvalidOperationError("encryption does not work on this machine");
    }

    JsonMap Read() const {
        const std::optional<Bytes> sealed = ReadFile(_file);
        if (!sealed) return {};
        const Bytes key = ReadFile(_keyFile).value_or(Bytes());
        constexpr size_t frame = crypto_secretbox_NONCEBYTES + crypto_secretbox_MACBYTES;
        if (key.size() == crypto_secretbox_KEYBYTES && sealed->size() >= frame) {
            std::string text(sealed->size() - frame, '\0');
            if (crypto_secretbox_open_easy(reinterpret_cast<unsigned char*>(text.data()),
                                           sealed->data() + crypto_secretbox_NONCEBYTES,
                                           sealed->size() - crypto_secretbox_NONCEBYTES, sealed->data(),
                                           key.data()) == 0) {
                return Json::Parse(text).AsMap();
            }
        }
        Journal::Error("the stored account can no longer be read: " + _file.string());
        return {};
    }

    void Write(const JsonMap& entries) const {
        Bytes key = ReadFile(_keyFile).value_or(Bytes());
        if (key.size() != crypto_secretbox_KEYBYTES) {
            key.resize(crypto_secretbox_KEYBYTES);
            crypto_secretbox_keygen(key.data());
            WriteFile(_keyFile, key, FileAccess::OwnerOnly);
        }
        const std::string text = Json(entries).Write();
        Bytes sealed(crypto_secretbox_NONCEBYTES + crypto_secretbox_MACBYTES + text.size());
        randombytes_buf(sealed.data(), crypto_secretbox_NONCEBYTES);
        crypto_secretbox_easy(sealed.data() + crypto_secretbox_NONCEBYTES,
                              reinterpret_cast<const unsigned char*>(text.data()), text.size(), sealed.data(),
                              key.data());
        WriteFile(_file, sealed, FileAccess::OwnerOnly);
    }

  private:
    std::filesystem::path _file, _keyFile;
};

std::optional<std::shared_ptr<DesktopPasswords>> currentDesktop;

}  // namespace

std::shared_ptr<DesktopPasswords> DesktopPasswords::Current() {
    return HasSessionBus() ? std::make_shared<SecretService>() : nullptr;
}

CredentialStore::CredentialStore(std::filesystem::path folder, std::shared_ptr<DesktopPasswords> desktop)
    : _folder(std::filesystem::absolute(folder).lexically_normal()), _desktop(std::move(desktop)) {}

std::optional<std::string> CredentialStore::Read(const std::string& name) const {
    // An entry is in the file only while the desktop does not accept it, so the one in the file is newer.
    const JsonMap entries = SealedFile(_folder).Read();
    if (entries.Contains(name)) return entries.At(name).AsText();
    if (!_desktop) return std::nullopt;
    return CallWithTimeout([=, *this] { return _desktop->Read(_folder, name); }).value_or(std::nullopt);
}

bool CredentialStore::Has(const std::string& name) const {
    if (SealedFile(_folder).Read().Contains(name)) return true;
    return _desktop && CallWithTimeout([=, *this] { return _desktop->Has(_folder, name); }).value_or(false);
}

void CredentialStore::Write(const std::string& name, const std::string& text) const {
    const SealedFile file(_folder);
    JsonMap entries = file.Read();
    if (_desktop &&
        CallWithTimeout([=, *this] { return _desktop->Write(_folder, name, text); }).value_or(false)) {
        if (entries.Remove(name)) file.Write(entries);
        return;
    }
    entries.Set(name, text);
    file.Write(entries);
}

CredentialStore CredentialStore::Current() {
    if (!currentDesktop) currentDesktop = DesktopPasswords::Current();
    return CredentialStore(Device::Current().dataFolder, *currentDesktop);
}
void CredentialStore::SetDesktop(std::shared_ptr<DesktopPasswords> desktop) {
    currentDesktop = std::move(desktop);
}

}  // namespace Engine
