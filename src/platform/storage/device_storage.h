#pragma once

#include "platform/storage/key_value_store.h"
#include "runtime/folder_lock.h"

#include <filesystem>

namespace Engine {

enum class SecretPlace { PrivateFile, SystemKeyring };

/// The data folder, with the preferences and the secrets. It is open for as long as this object exists, and another
/// running game can't open it meanwhile.
///
/// The game opens the player's folder, and a test opens a temporary one. While no folder is open, functions that need
/// it throw `InvalidOperationError`.
class DeviceStorage {
public:
    /// Creates the folder if it doesn't exist. Throws `IoError` if this fails, or if another running game has the
    /// folder open.
    explicit DeviceStorage(const std::filesystem::path& folder, SecretPlace secretPlace = SecretPlace::PrivateFile);
    DeviceStorage(const DeviceStorage&) = delete;
    DeviceStorage& operator=(const DeviceStorage&) = delete;
    ~DeviceStorage();

    static std::filesystem::path DefaultFolder();

    /// Returns the absolute path of the folder in which the game saves its data.
    static const std::filesystem::path& DataFolder();
    /// Returns the `KeyValueStore` for values that aren't secret. Changes are saved after a short time, and when the
    /// game pauses or ends.
    static KeyValueStore& Preferences();
    /// Returns the `KeyValueStore` for secrets, such as the login. Changes are saved at once, and never in the file of
    /// the preferences.
    static KeyValueStore& Secrets();

    /// Sets the name of the server on which the game is played from now on.
    static void UseDataOfServer(std::string name);
    /// Returns a key that is different for each server. Logins and identifiers must be stored under such a key.
    /// Otherwise, a server could receive the login to another server, and pretend to be this device there.
    static std::string ServerKey(const std::string& kind);

    /// Saves changed preferences once the delay for saving them has passed. The frame loop uses this in every frame.
    /// This and the next function do nothing if no folder is open.
    static void SaveIfDue();
    static void Save();

private:
    static DeviceStorage& Current();

    std::filesystem::path folder;
    FolderLock lock;
    KeyValueStore preferences;
    KeyValueStore secrets;
    std::string server;
    DeviceStorage* previous;
};

} // namespace Engine
