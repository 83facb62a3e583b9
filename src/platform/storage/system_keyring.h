#pragma once

#include "platform/storage/secret_vault.h"

namespace Engine {

/// Stores the game's secrets, such as the login, in the desktop's keyring. Each data folder has its own entry there.
/// The keyring is unavailable while it is locked or doesn't respond, or if there is none.
class SystemKeyring final : public Keyring {
public:
    explicit SystemKeyring(std::filesystem::path dataFolder) : dataFolder(std::move(dataFolder)) {}

    DictionaryRef Load() override;
    DictionaryRef LoadSecretsToReplace() override;
    std::future<void> Unlock() override;
    void Save(const DictionaryRef& secrets) override;
    bool HasStoredSecrets() const override;

private:
    /// The file that contains the name of this data folder's entry in the keyring. If the folder was copied or moved,
    /// the file also contains the names of its earlier entries. It exists once the keyring has confirmed an entry. If
    /// the player deletes the data folder, the file is deleted with it, so a new folder doesn't get the old secrets.
    std::filesystem::path EntryNameFile() const { return dataFolder / "keyring_mark"; }
    /// The file that contains the name of a new entry until the keyring has confirmed it. Then this file becomes the
    /// `EntryNameFile`. If the keyring doesn't respond in time, it may still create the entry later. The next `Save`
    /// can then use the same name, and replace that entry instead of adding another.
    std::filesystem::path PendingEntryNameFile() const { return dataFolder / "keyring_draft"; }
    std::string LoadOrCreatePendingNames() const;
    /// Returns the names of the keyring's entries that may contain the secrets of this data folder, one in each line.
    /// The first name is the current one. The others are from before the folder was copied or moved. They are still
    /// needed if the player uses several desktop environments, because each can have its own keyring, and some keyrings
    /// may only have an old entry. Returns an empty text if the secrets were never stored.
    std::string LoadEntryNames() const;
    bool IsOfThisFolder(const std::string& entryNameLines) const;

    std::filesystem::path dataFolder;
    /// Whether the latest successful `Load` has found any secrets.
    bool hasFoundSecrets = false;
};

} // namespace Engine
