#include "platform/storage/secret_vault.h"

#include "runtime/console.h"
#include "runtime/format.h"

namespace Engine {
namespace {

/// In a file whose secrets are newer than those of the keyring. Any other was made without knowing them.
constexpr const char* newerMark = "follows_keyring";
/// With this an earlier build marked them, though it could have missed those of a locked keyring.
constexpr const char* formerMark = "newer_than_keyring";

void AddUnknown(const ValueDictionary& secrets, std::string name, const Value& secret) {
    while (secrets.Contains(name) && secrets.Get(name) != secret)
        name = SecretVault::NameOfOther(name);
    secrets.Set(name, secret);
}

} // namespace

SecretVault::SecretVault(std::unique_ptr<Keyring> keyring, std::filesystem::path fallbackFile)
    : keyring(std::move(keyring)), fallback(std::move(fallbackFile), FileAccess::OwnerOnly) {}

ValueDictionary SecretVault::Load() {
    return Read(false);
}

std::future<void> SecretVault::Unlock() {
    return keyring ? keyring->Unlock() : StorageMedium::Unlock();
}

ValueDictionary SecretVault::Salvage() {
    fallback.Load();
    return Read(true);
}

ValueDictionary SecretVault::Read(bool mayLackSecrets) {
    const ValueDictionary missed = fallback.LoadOrThrow();
    const bool isNewer = missed.Remove(newerMark);
    missed.Remove(formerMark);
    ValueDictionary secrets;
    if (!mayLackSecrets)
        obstacle.clear();
    const bool isAnswering = TryKeyring([&] { secrets = keyring->Load(); });
    isKeyringKnown = isNewer || !secrets.IsEmpty() || !keyring || !keyring->MayHoldSecrets();
    if (!isKeyringKnown && !mayLackSecrets)
        throw IoError(isAnswering ? "The keyring no longer has it." : obstacle);
    for (const auto& [name, secret] : missed)
        isNewer ? secrets.Set(name, secret) : AddUnknown(secrets, name, secret);
    if (isAnswering && !missed.IsEmpty())
        Save(secrets);
    return secrets;
}

void SecretVault::Save(const ValueDictionary& secrets) {
    if (TryKeyring([&] { keyring->Save(secrets); })) {
        isKeyringKnown = true;
        return fallback.Delete();
    }
    const ValueDictionary content = secrets.Clone();
    if (isKeyringKnown)
        content.Set(newerMark, true);
    fallback.Save(content);
}

bool SecretVault::TryKeyring(const std::function<void()>& action) {
    if (!keyring || !obstacle.empty())
        return false;
    try {
        action();
        return true;
    } catch (const IoError& error) {
        obstacle = error.what();
        Console::Log(Format("The keyring is out of reach. {0}", error));
        return false;
    }
}

} // namespace Engine
