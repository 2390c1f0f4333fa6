#include "engine/system/CredentialStore.h"

#include <libsecret/secret.h>
#include <sodium.h>

#include <cstdlib>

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

/// Whether the call of the secret service went well. That none runs, or that the player keeps it locked, is
/// no error: the file stands in.
bool Succeeded(GError* error) {
    if (!error) return true;
    g_error_free(error);
    return false;
}

std::optional<std::string> ReadSecret(const std::string& folder, const std::string& name) {
    GError* error = nullptr;
    gchar* found = secret_password_lookup_sync(&Schema(), nullptr, &error, "folder", folder.c_str(), "name",
                                               name.c_str(), nullptr);
    if (!Succeeded(error) || !found) return std::nullopt;
    std::string text = found;
    secret_password_free(found);
    return text;
}

bool WriteSecret(const std::string& folder, const std::string& name, const std::string& text) {
    GError* error = nullptr;
    secret_password_store_sync(&Schema(), SECRET_COLLECTION_DEFAULT, "Tarnwick", text.c_str(), nullptr,
                               &error, "folder", folder.c_str(), "name", name.c_str(), nullptr);
    return Succeeded(error);
}

// --- The sealed file: a random number, then the entries as JSON, encrypted ---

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
        Journal::Error("the stored account cannot be read any more: " + _file.string());
        return {};
    }

    void Write(const JsonMap& entries) const {
        Bytes key = ReadFile(_keyFile).value_or(Bytes());
        if (key.size() != crypto_secretbox_KEYBYTES) {
            key.resize(crypto_secretbox_KEYBYTES);
            crypto_secretbox_keygen(key.data());
            WriteFile(_keyFile, key, FileReaders::OwnerOnly);
        }
        const std::string text = Json(entries).Write();
        Bytes sealed(crypto_secretbox_NONCEBYTES + crypto_secretbox_MACBYTES + text.size());
        randombytes_buf(sealed.data(), crypto_secretbox_NONCEBYTES);
        crypto_secretbox_easy(sealed.data() + crypto_secretbox_NONCEBYTES,
                              reinterpret_cast<const unsigned char*>(text.data()), text.size(), sealed.data(),
                              key.data());
        WriteFile(_file, sealed, FileReaders::OwnerOnly);
    }

  private:
    std::filesystem::path _file, _keyFile;
};

CredentialStore::Place currentPlace = CredentialStore::Place::SecretServiceOrFile;

}  // namespace

CredentialStore::CredentialStore(std::filesystem::path folder, Place place)
    : _folder(std::filesystem::absolute(folder).lexically_normal()),
      _place(place == Place::SecretServiceOrFile && HasSessionBus() ? place : Place::File) {}

std::optional<std::string> CredentialStore::Read(const std::string& name) const {
    // An entry is in the file only while the secret service did not take it, so there it is the newer one.
    const JsonMap entries = SealedFile(_folder).Read();
    if (entries.Contains(name)) return entries.At(name).AsText();
    if (_place == Place::File) return std::nullopt;
    return ReadSecret(_folder, name);
}

void CredentialStore::Write(const std::string& name, const std::string& text) const {
    const SealedFile file(_folder);
    JsonMap entries = file.Read();
    if (_place == Place::SecretServiceOrFile && WriteSecret(_folder, name, text)) {
        if (entries.Remove(name)) file.Write(entries);
        return;
    }
    entries.Set(name, text);
    file.Write(entries);
}

CredentialStore CredentialStore::Current() {
    return CredentialStore(Device::Current().dataFolder, currentPlace);
}
void CredentialStore::SetPlace(Place place) {
    currentPlace = place;
}

}  // namespace Engine
