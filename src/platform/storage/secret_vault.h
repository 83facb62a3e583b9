#pragma once

#include "platform/storage/json_file.h"

namespace Engine {

/// Where the desktop keeps secrets. Both operations of the medium throw `IoError` when it is out of reach.
class Keyring : public StorageMedium {
public:
    /// Whether it has been given secrets, as far as that can be told without its answer.
    virtual bool MayHoldSecrets() const = 0;
};

/// Keeps secrets in a keyring or, while that does not answer, in a file that only its owner can read.
/// They move to the keyring as soon as it is back. Secrets that exist but cannot be read are never
/// taken for none, nor replaced by others, until the player gives them up.
class SecretVault final : public StorageMedium {
public:
    SecretVault(std::unique_ptr<Keyring> keyring, std::filesystem::path fallbackFile);

    /// Throws `IoError` while they cannot be read. It may be called again, and then asks the keyring anew.
    ValueDictionary Load() override;
    /// A damaged file is set aside.
    ValueDictionary Salvage() override;
    void Save(const ValueDictionary& secrets) override;

private:
    bool TryKeyring(const std::function<void()>& action);

    std::unique_ptr<Keyring> keyring;
    /// Cleared when it has failed, so that it is waited for only once.
    bool isKeyringAnswering = false;
    /// Whether what is saved from now on follows what the keyring holds, and so may replace it.
    bool isKeyringKnown = false;
    JsonFile fallback;
};

} // namespace Engine
