#pragma once

#include "platform/storage/json_file.h"

namespace Engine {

/// Keeps secrets in a keyring or, while that does not answer, in a file that only its owner can read.
/// They move to the keyring as soon as it is back.
class SecretVault final : public StorageMedium {
public:
    SecretVault(std::unique_ptr<StorageMedium> keyring, std::filesystem::path fallbackFile);

    ValueDictionary Load() override;
    void Save(const ValueDictionary& secrets) override;

private:
    bool TryKeyring(const std::function<void()>& action);

    /// Null once it has failed, so that it is waited for only once.
    std::unique_ptr<StorageMedium> keyring;
    JsonFile fallback;
};

} // namespace Engine
