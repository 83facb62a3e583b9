#pragma once

#include "platform/storage/json_file.h"

namespace Engine {

/// Where the desktop keeps secrets. It throws `IoError` when it is out of reach, and only `Unlock` asks the player.
class Keyring : public StorageMedium {
public:
    /// Whether it has been given secrets, as far as that can be told without its answer.
    virtual bool MayHoldSecrets() const = 0;
    /// What saving would replace now.
    virtual ValueDictionary LoadReplaced() { return Load(); }
};

/// What a keyring throws that may answer the next time, such as a locked one.
struct KeyringClosedError : IoError {
    using IoError::IoError;
};

/// Keeps secrets in a keyring or, while that is out of reach, in a file that only its owner can read. They move to the
/// keyring as soon as it is back.
///
/// What the keyring holds is only replaced by what was made knowing it, so the file says what that was. Where the two
/// have not known each other, each goes on with its own, and the keyring also gets the file's under `NameOfOther`.
/// Secrets that exist but cannot be read are never taken for none.
class SecretVault final : public StorageMedium {
public:
    /// Where to look for another value of a secret that has turned out to be useless. There may be more behind it.
    static std::string NameOfOther(const std::string& name) { return "other " + name; }

    SecretVault(std::unique_ptr<Keyring> keyring, std::filesystem::path fallbackFile);

    /// Throws `IoError` while they cannot be read. It may be called again, and then asks the keyring anew.
    ValueDictionary Load() override;
    std::future<void> Unlock() override;
    /// A damaged file is set aside.
    ValueDictionary Salvage() override;
    void Save(const ValueDictionary& secrets) override;

private:
    ValueDictionary Read(bool mayLackSecrets);
    bool TryKeyring(const std::function<void()>& action);
    bool Knows(const ValueDictionary& held) const;

    std::unique_ptr<Keyring> keyring;
    JsonFile fallback;
    /// Why it is out of reach, if it is. It is then left alone, so that it is waited for only once.
    std::string obstacle;
    bool isGone = false;
    /// For when it is out of reach again, since the file has another home than this keyring.
    bool isFileKept = false;
    /// What the keyring was seen to hold, and what may have arrived there since.
    ValueList known;
};

} // namespace Engine
