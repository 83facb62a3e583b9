#pragma once

#include "platform/storage/json_file.h"

namespace Engine {

/// The desktop's storage for passwords. While it is unavailable, `Save` throws `IoError`, and so does `Load` if
/// `HasStoredSecrets` is true. Only `Unlock` asks the player for a password.
class Keyring : public StorageMedium {
public:
    /// Whether the game has stored secrets in the keyring. The keyring isn't asked, so this also works while it is
    /// unavailable.
    virtual bool HasStoredSecrets() const = 0;
    /// Returns the secrets that the next `Save` will overwrite. By default, these are all secrets that `Load` returns.
    /// Override this if `Load` can also read secrets from a place to which `Save` doesn't write.
    virtual DictionaryRef LoadSecretsToReplace() { return Load(); }
};

/// Thrown if a keyring is unavailable now, but may work again later. For example, it may be locked.
struct KeyringNotReadyError : IoError {
    using IoError::IoError;
};

/// Stores secrets in a keyring. While the keyring is unavailable, they are stored in a file that only its owner can
/// read. A later `Load` can store them in the keyring.
///
/// When the keyring is available again, it may contain secrets that the game didn't know when it wrote the file, such
/// as the login to a home that the player had before. `Load` never overwrites these. If the file has another value
/// under the same name, the secret from the file gets a new name from `NameOfNextValue`.
class SecretVault final : public StorageMedium {
public:
    /// Returns the name under which a second value of the secret `name` is stored. There can be two values, for example
    /// if the keyring and the file contained different ones. The game can then try the second login if the first one
    /// doesn't work. A third value gets the `NameOfNextValue` of the returned name, and so on.
    static std::string NameOfNextValue(const std::string& name) { return "other " + name; }

    SecretVault(std::unique_ptr<Keyring> keyring, std::filesystem::path fallbackFile);

    /// Loads the secrets from the keyring and the file. Throws `IoError` if the file is damaged, or if some secrets may
    /// be missing because they can't be loaded from the keyring. Each call tries the keyring again, even if it was
    /// unavailable before.
    DictionaryRef Load() override;
    std::future<void> Unlock() override;
    /// Loads only the secrets that can be read. A damaged file gets another name.
    DictionaryRef Salvage() override;
    void Save(const DictionaryRef& secrets) override;

private:
    struct FileContent;

    FileContent LoadFile();
    DictionaryRef Read(bool acceptsMissingSecrets);
    DictionaryRef Combine(const FileContent& file, const DictionaryRef& keyringSecrets, bool areKeyringSecretsMissing);
    bool TryKeyring(const std::function<void()>& action);
    /// Whether the secrets in the file are enough if some can't be loaded from the keyring, provided that the file
    /// isn't marked as incomplete.
    bool CanStandInForKeyring(const DictionaryRef& fileSecrets) const;
    /// Whether the game has loaded secrets from the keyring or saved them there, during this run or before it wrote the
    /// file.
    bool KnowsKeyringContents() const { return !knownKeyringContents.IsEmpty(); }
    /// Whether the game knows these secrets from the keyring, so that none is lost if `Save` replaces them there.
    bool IsKnownKeyringContent(const DictionaryRef& keyringSecrets) const;

    std::unique_ptr<Keyring> keyring;
    JsonFile fallback;
    /// The latest error of the keyring. The next `Load` clears it. Until then, `TryKeyring` does nothing, so that the
    /// game doesn't wait for the keyring each time.
    std::string keyringError;
    /// Whether waiting for the keyring seems useless, for example because the device no longer has one. False if the
    /// keyring is only locked or doesn't respond in time.
    bool isKeyringUnusable = false;
    /// Whether `Save` keeps the file even if it can store the secrets in the keyring. This is true if the latest `Read`
    /// found unknown content in the keyring, such as the login to another home, but not all of the file's secrets under
    /// the same names. It is also true if `Read` found no secrets there although there should be some. The player can
    /// then still use the file while the keyring is unavailable.
    bool isFileStillNeeded = false;
    /// The contents of the keyring that the game knows: it has loaded them, stored them or tried to store them. `Save`
    /// doesn't replace any other secrets that it finds in the keyring.
    ListRef knownKeyringContents;
};

} // namespace Engine
