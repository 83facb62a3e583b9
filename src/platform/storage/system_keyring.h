#pragma once

#include "platform/storage/secret_vault.h"

namespace Engine {

/// The entry of one data folder in the desktop's keyring. It is out of reach while that is locked, or does not answer.
class SystemKeyring final : public Keyring {
public:
    explicit SystemKeyring(std::filesystem::path dataFolder) : dataFolder(std::move(dataFolder)) {}

    ValueDictionary Load() override;
    ValueDictionary LoadReplaced() override;
    std::future<void> Unlock() override;
    void Save(const ValueDictionary& secrets) override;
    bool MayHoldSecrets() const override;

private:
    /// Holds the entry's names once there is one. A new folder never finds what a deleted one has left.
    std::filesystem::path MarkFile() const { return dataFolder / "keyring_mark"; }
    /// Holds the names of one that was asked for. A keyring that gives no answer may still make it, and the next save
    /// replaces it.
    std::filesystem::path DraftFile() const { return dataFolder / "keyring_draft"; }
    std::string DraftNames() const;
    /// Line by line. The first is its own, and by the others, from before the folder was moved, another desktop's
    /// keyring may still know it. Empty while there is none.
    std::string EntryNames() const;
    bool IsOwn(const std::string& entryNames) const;

    std::filesystem::path dataFolder;
    /// Whether the entry was there.
    bool hasLoaded = false;
};

} // namespace Engine
