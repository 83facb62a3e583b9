#pragma once

#include "platform/storage/key_value_store.h"
#include "runtime/folder_lock.h"

#include <filesystem>

namespace Engine {

enum class SecretPlace { PrivateFile, SystemKeyring };

/// The data folder with its preferences and secrets, current for as long as this lives, and closed to
/// other programs. The game opens the player's and a test a temporary one; without either, every access throws.
class DeviceStorage {
public:
    /// Creates the folder; throws `IoError` when it cannot, or when another game plays in it.
    explicit DeviceStorage(const std::filesystem::path& folder, SecretPlace secretPlace = SecretPlace::PrivateFile);
    DeviceStorage(const DeviceStorage&) = delete;
    DeviceStorage& operator=(const DeviceStorage&) = delete;
    ~DeviceStorage();

    static std::filesystem::path DefaultFolder();

    /// An absolute path.
    static const std::filesystem::path& DataFolder();
    /// Saved soon after a change, and at pause and quit.
    static KeyValueStore& Preferences();
    /// Saved at once, and never among the preferences.
    static KeyValueStore& Secrets();

    /// Names the server that is played on from now on.
    static void EnterServer(std::string name);
    /// The name of what is kept for that server alone. One that knew another's login or identifiers could pass itself
    /// off as this device there.
    static std::string ServerKey(const std::string& kind);

    /// For the frame loop. Without a current storage these do nothing.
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
