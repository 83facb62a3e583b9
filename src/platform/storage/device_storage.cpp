/*
 * Opens the data folder and gives static access to its preferences and secrets. The constructor
 * makes the new object the current one, and the destructor brings back the previous one. So
 * storages can be nested, but must be destroyed in reverse order.
 */
#include "platform/storage/device_storage.h"

#include "platform/storage/secret_vault.h"
#include "platform/storage/system_keyring.h"
#include "runtime/format.h"
#include "runtime/user_folders.h"

namespace Engine {
namespace {

namespace fs = std::filesystem;

constexpr double preferenceSaveSeconds = 1;

constinit DeviceStorage* current = nullptr;

fs::path CreateFolder(const fs::path& folder) {
    std::error_code error;
    fs::create_directories(folder, error);
    if (error)
        throw IoError(Format("Cannot use {0} as the data folder: {1}", folder.string(), error.message()));
    // The folder must exist before `canonical` can resolve it. The result is absolute, so a later
    // change of the working directory doesn't matter.
    return fs::canonical(folder);
}

// Without a keyring, the vault keeps the secrets in the file alone.
std::unique_ptr<StorageMedium> CreateVault(const fs::path& folder, SecretPlace place) {
    std::unique_ptr<Keyring> keyring =
        place == SecretPlace::SystemKeyring ? std::make_unique<SystemKeyring>(folder) : nullptr;
    return std::make_unique<SecretVault>(std::move(keyring), folder / "secrets.json");
}

} // namespace

// The members are initialized in the order of their declaration, so the folder is created and
// locked before the stores are set up. `current` changes last: if an earlier step throws, the
// previous storage stays current.
DeviceStorage::DeviceStorage(const fs::path& wantedFolder, SecretPlace secretPlace)
    : folder(CreateFolder(wantedFolder)), lock(folder),
      preferences(std::make_unique<JsonFile>(folder / "preferences.json", FileAccess::Everyone),
                  TimeSpan::FromSeconds(preferenceSaveSeconds)),
      secrets(CreateVault(folder, secretPlace), TimeSpan::Zero()), previous(std::exchange(current, this)) {}

// After this body, the stores are destroyed and save their remaining changes. `lock` is declared
// before them, so it is released only afterwards.
DeviceStorage::~DeviceStorage() {
    current = previous;
}

fs::path DeviceStorage::DefaultFolder() {
    return UserDataFolder() / "pellory";
}

const fs::path& DeviceStorage::DataFolder() {
    return Current().folder;
}

KeyValueStore& DeviceStorage::Preferences() {
    return Current().preferences;
}

KeyValueStore& DeviceStorage::Secrets() {
    return Current().secrets;
}

void DeviceStorage::UseDataOfServer(std::string name) {
    Current().server = std::move(name);
}

std::string DeviceStorage::ServerKey(const std::string& kind) {
    const std::string& server = Current().server;
    // For the server "eu", the kind "token" gives "eu_token".
    return server.empty() ? kind : server + "_" + kind;
}

void DeviceStorage::SaveIfDue() {
    // The secrets have no save delay, so each change already tries to save them. If that fails,
    // `Save` tries again.
    if (current)
        current->preferences.SaveIfDue();
}

void DeviceStorage::Save() {
    if (current) {
        current->preferences.Save();
        current->secrets.Save();
    }
}

DeviceStorage& DeviceStorage::Current() {
    if (!current)
        throw InvalidOperationError("No data folder has been opened");
    return *current;
}

} // namespace Engine
