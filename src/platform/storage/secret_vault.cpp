#include "platform/storage/secret_vault.h"

#include "runtime/console.h"
#include "runtime/format.h"

namespace Engine {

SecretVault::SecretVault(std::unique_ptr<StorageMedium> keyring, std::filesystem::path fallbackFile)
    : keyring(std::move(keyring)), fallback(std::move(fallbackFile), FileAccess::OwnerOnly) {}

ValueDictionary SecretVault::Load() {
    ValueDictionary secrets;
    TryKeyring([&] { secrets = keyring->Load(); });
    // The file exists only when the keyring missed a save, so it is the newer of the two.
    const ValueDictionary missed = fallback.Load();
    for (const auto& [key, secret] : missed)
        secrets.Set(key, secret);
    if (keyring && !missed.IsEmpty())
        Save(secrets);
    return secrets;
}

void SecretVault::Save(const ValueDictionary& secrets) {
    if (TryKeyring([&] { keyring->Save(secrets); }))
        fallback.Delete();
    else
        fallback.Save(secrets);
}

bool SecretVault::TryKeyring(const std::function<void()>& action) {
    try {
        if (keyring)
            action();
    } catch (const IoError& error) {
        Console::Log(Format("Secrets are kept in a private file. {0}", error));
        keyring.reset();
    }
    return keyring != nullptr;
}

} // namespace Engine
