#include "platform/storage/secret_vault.h"

#include "runtime/console.h"
#include "runtime/format.h"

namespace Engine {
namespace {

/// In a file whose secrets are newer than those of the keyring. Any other was made without knowing them.
constexpr const char* newerMark = "newer_than_keyring";

} // namespace

SecretVault::SecretVault(std::unique_ptr<Keyring> keyring, std::filesystem::path fallbackFile)
    : keyring(std::move(keyring)), fallback(std::move(fallbackFile), FileAccess::OwnerOnly) {}

ValueDictionary SecretVault::Load() {
    const ValueDictionary missed = fallback.LoadOrThrow();
    const bool isNewer = missed.Remove(newerMark);
    ValueDictionary secrets;
    isKeyringAnswering = keyring != nullptr;
    isKeyringKnown = TryKeyring([&] { secrets = keyring->Load(); }) || isNewer;
    if (!isKeyringAnswering) {
        if (keyring && missed.IsEmpty() && keyring->MayHoldSecrets())
            throw IoError("Your login is in the system's keyring, which does not answer.");
        return missed;
    }
    for (const auto& [key, secret] : missed) {
        if (isNewer || !secrets.Contains(key))
            secrets.Set(key, secret);
    }
    if (!missed.IsEmpty())
        Save(secrets);
    return secrets;
}

ValueDictionary SecretVault::Salvage() {
    fallback.Load();
    try {
        return Load();
    } catch (const IoError&) {
        // What is saved from now on takes the place of what the keyring holds.
        isKeyringKnown = true;
        return {};
    }
}

void SecretVault::Save(const ValueDictionary& secrets) {
    if (TryKeyring([&] { keyring->Save(secrets); }))
        return fallback.Delete();
    const ValueDictionary content = secrets.Clone();
    if (isKeyringKnown)
        content.Set(newerMark, true);
    fallback.Save(content);
}

bool SecretVault::TryKeyring(const std::function<void()>& action) {
    try {
        if (isKeyringAnswering)
            action();
    } catch (const IoError& error) {
        Console::Log(Format("The keyring is out of reach. {0}", error));
        isKeyringAnswering = false;
    }
    return isKeyringAnswering;
}

} // namespace Engine
