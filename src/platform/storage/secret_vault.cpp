#include "platform/storage/secret_vault.h"

#include "runtime/console.h"
#include "runtime/format.h"

#include <algorithm>

namespace Engine {
namespace {

/// The name under which the file contains `SecretVault::knownContents`, a list of what the keyring may contain.
constexpr const char* knownMark = "known_of_keyring";
/// The name of a flag in the file. The flag is true if the keyring has newer secrets than the file. The game then needs
/// the keyring, and can't continue with the file alone.
constexpr const char* olderMark = "older_than_keyring";
/// Names of values that only earlier builds have written into the file. They are ignored.
constexpr const char* formerMarks[] = {"newer_than_keyring", "follows_keyring"};

/// Adds the secret under this name, or under another one if this name already has a different secret.
void AddUnderFreeName(const DictionaryRef& secrets, std::string name, const Value& secret) {
    while (secrets.Contains(name) && secrets.Get(name) != secret)
        name = SecretVault::NameOfNextValue(name);
    secrets.Set(name, secret);
}

} // namespace

SecretVault::SecretVault(std::unique_ptr<Keyring> keyring, std::filesystem::path fallbackFile)
    : keyring(std::move(keyring)), fallback(std::move(fallbackFile), FileAccess::OwnerOnly) {}

DictionaryRef SecretVault::Load() {
    return Read(/*mayLackSecrets=*/false);
}

std::future<void> SecretVault::Unlock() {
    return keyring ? keyring->Unlock() : StorageMedium::Unlock();
}

DictionaryRef SecretVault::Salvage() {
    // If the file is damaged, `Load` renames it. `Read` would throw an exception.
    fallback.Load();
    return Read(/*mayLackSecrets=*/true);
}

DictionaryRef SecretVault::Read(bool mayLackSecrets) {
    const DictionaryRef fileSecrets = fallback.LoadOrThrow();
    knownContents = fileSecrets.Get(knownMark).AsOr<ListRef>();
    fileSecrets.Remove(knownMark);
    for (const char* mark : formerMarks)
        fileSecrets.Remove(mark);
    const bool isFileOlder = fileSecrets.Get(olderMark).AsOr(false);
    fileSecrets.Remove(olderMark);
    if (!mayLackSecrets)
        keyringError.clear();
    DictionaryRef keyringSecrets;
    const bool isKeyringAvailable = TryKeyring([&] { keyringSecrets = keyring->Load(); });
    const bool lacksKeyringSecrets = keyringSecrets.IsEmpty() && keyring && keyring->MayHoldSecrets();
    // Whether the secrets in the file are enough if those in the keyring are missing. There are two such cases. If the
    // game had read the keyring before it wrote the file, the file contains all secrets. If the device no longer has a
    // keyring, the player has already chosen to continue without it.
    const bool isFileEnough = !knownContents.IsEmpty() || (!fileSecrets.IsEmpty() && isKeyringGone);
    if (lacksKeyringSecrets && !mayLackSecrets && (isFileOlder || !isFileEnough))
        throw IoError(isKeyringAvailable ? "The login is missing from this device's keyring." : keyringError);
    isFileKept = lacksKeyringSecrets;
    const bool keyringHasNewSecrets = !IsKnownContent(keyringSecrets);
    const DictionaryRef secrets = keyringHasNewSecrets ? keyringSecrets.Clone() : fileSecrets;
    for (const auto& [name, secret] : fileSecrets) {
        isFileKept |= keyringHasNewSecrets && keyringSecrets.Get(name) != secret;
        AddUnderFreeName(secrets, name, secret);
    }
    if (keyringHasNewSecrets)
        knownContents.Add(keyringSecrets);
    // Saves a flag in the file, which is true if the keyring has newer secrets. This must happen before `Save`: if the
    // keyring fails, `Save` writes the newest secrets into the file, and the flag would then be wrong.
    if (isFileKept && isFileOlder != keyringHasNewSecrets) {
        RunLogged(/*context=*/nullptr, [&] {
            const DictionaryRef content = fallback.LoadOrThrow();
            content.Set(olderMark, keyringHasNewSecrets);
            fallback.Save(content);
        });
    }
    // Moves the secrets from the file into the keyring.
    if (isKeyringAvailable && !fileSecrets.IsEmpty())
        Save(secrets);
    return secrets;
}

void SecretVault::Save(const DictionaryRef& secrets) {
    const DictionaryRef content = secrets.Clone();
    const auto store = [&] {
        // Throws if saving would replace secrets that the game hasn't loaded. The keyring may contain some, for example
        // because the player has changed to another desktop environment, which has its own keyring.
        if (!IsKnownContent(keyring->LoadReplaced()))
            throw IoError("The keyring holds another login by now.");
        // Adds the new secrets to `knownContents`, so that a later `Save` may replace them in the keyring. This must
        // happen before they are saved: if the keyring doesn't respond in time, saving counts as failed, although the
        // keyring may still store the secrets later.
        if (!knownContents.IsEmpty() && !IsKnownContent(secrets))
            knownContents.Add(secrets.Clone());
        keyring->Save(content);
    };
    if (TryKeyring(store)) {
        knownContents = ListRef{content};
        if (!isFileKept)
            fallback.Delete();
        return;
    }
    if (!knownContents.IsEmpty())
        content.Set(knownMark, knownContents);
    fallback.Save(content);
}

bool SecretVault::TryKeyring(const std::function<void()>& action) {
    if (!keyring || !keyringError.empty())
        return false;
    isKeyringGone = false;
    try {
        action();
        return true;
    } catch (const IoError& error) {
        keyringError = error.what();
        isKeyringGone = !dynamic_cast<const KeyringClosedError*>(&error);
        Console::Log(Format("The keyring is out of reach. {0}", error));
        return false;
    }
}

bool SecretVault::IsKnownContent(const DictionaryRef& content) const {
    return content.IsEmpty() || std::ranges::count(knownContents, Value(content)) > 0;
}

} // namespace Engine
