#pragma once

#include "platform/storage/secret_vault.h"

namespace Engine {

/// The entry of one data folder in the desktop's keyring. It is out of reach when no keyring answers at
/// once, as when it is locked and asks for a password. A second attempt to read leaves time to give that.
class SystemKeyring final : public Keyring {
public:
    explicit SystemKeyring(std::filesystem::path dataFolder) : dataFolder(std::move(dataFolder)) {}

    ValueDictionary Load() override;
    void Save(const ValueDictionary& secrets) override;
    bool MayHoldSecrets() const override;

private:
    std::filesystem::path MarkFile() const { return dataFolder / "keyring_mark"; }
    /// The mark until something has been stored under it.
    std::filesystem::path UnusedMarkFile() const { return dataFolder / "keyring_mark.unused"; }
    std::string EntryName() const;

    std::filesystem::path dataFolder;
    bool wasRead = false;
};

} // namespace Engine
