#include "platform/storage/secret_vault.h"

#include "runtime/console.h"
#include "runtime/format.h"

#include <algorithm>

namespace Engine {
namespace {

/// The name under which the file contains `SecretVault::knownKeyringContents`, a list of what the keyring may contain.
constexpr const char* knownContentsMark = "known_of_keyring";
/// The name of a flag in the file. The flag is true if the game has found secrets in the keyring that it didn't know.
/// It then needs the keyring, and can't continue with the file alone.
constexpr const char* unknownSecretsMark = "older_than_keyring";
/// Names of values that only earlier builds have written into the file. They are ignored.
constexpr const char* formerMarks[] = {"newer_than_keyring", "follows_keyring"};

/// Removes a mark from the content of the file, and returns its value. Returns null if there is no such mark.
Value TakeMark(const DictionaryRef& content, const char* mark) {
    return content.Entries().Take(mark).value_or(Value());
}

void SetMark(JsonFile& file, const char* mark, bool value) {
    const DictionaryRef content = file.LoadOrThrow();
    content.Set(mark, value);
    file.Save(content);
}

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
    return Read(/*acceptsMissingSecrets=*/false);
}

std::future<void> SecretVault::Unlock() {
    return keyring ? keyring->Unlock() : StorageMedium::Unlock();
}

DictionaryRef SecretVault::Salvage() {
    // If the file is damaged, `Load` renames it. `Read` would throw an exception.
    fallback.Load();
    return Read(/*acceptsMissingSecrets=*/true);
}

// Combines the secrets in the keyring with those in the file. There is only a file if the keyring was unavailable at
// some time. Usually, this only returns the keyring's secrets.
DictionaryRef SecretVault::Read(bool acceptsMissingSecrets) {
    const DictionaryRef fileSecrets = fallback.LoadOrThrow();
    knownKeyringContents = TakeMark(fileSecrets, knownContentsMark).AsOr<ListRef>();
    const bool hadUnknownKeyringSecrets = TakeMark(fileSecrets, unknownSecretsMark).AsOr(false);
    for (const char* mark : formerMarks)
        fileSecrets.Remove(mark);

    // Tries the keyring again, unless the player has chosen to continue without it.
    if (!acceptsMissingSecrets)
        keyringError.clear();
    DictionaryRef keyringSecrets;
    const bool isKeyringAvailable = TryKeyring([&] { keyringSecrets = keyring->Load(); });
    const bool lacksKeyringSecrets = keyringSecrets.IsEmpty() && keyring && keyring->HasStoredSecrets();
    // If the game had read the keyring before it wrote the file, the file contains all secrets. If there is a file
    // although the keyring is unusable, the player has already chosen to continue without the keyring.
    const bool wasKeyringReadBefore = !knownKeyringContents.IsEmpty();
    const bool hasPlayerChosenFile = !fileSecrets.IsEmpty() && isKeyringUnusable;
    const bool isFileEnough = !hadUnknownKeyringSecrets && (wasKeyringReadBefore || hasPlayerChosenFile);
    if (lacksKeyringSecrets && !isFileEnough && !acceptsMissingSecrets)
        throw IoError(isKeyringAvailable ? "The login is missing from this device's keyring." : keyringError);

    DictionaryRef secrets = fileSecrets;
    mustKeepFile = lacksKeyringSecrets;
    const bool hasUnknownKeyringSecrets = !IsKnownContent(keyringSecrets);
    if (hasUnknownKeyringSecrets) {
        secrets = keyringSecrets.Clone();
        for (const auto& [name, secret] : fileSecrets) {
            // If the file has another login, the player can still use it while the keyring is unavailable.
            mustKeepFile |= keyringSecrets.Get(name) != secret;
            AddUnderFreeName(secrets, name, secret);
        }
        knownKeyringContents.Add(keyringSecrets);
    }
    // This must come before `Save`. If the keyring fails there, `Save` writes all secrets into the file, without this
    // mark.
    if (mustKeepFile && hasUnknownKeyringSecrets != hadUnknownKeyringSecrets)
        RunLogged(/*context=*/nullptr, [&] { SetMark(fallback, unknownSecretsMark, hasUnknownKeyringSecrets); });
    // Moves the secrets from the file into the keyring.
    if (isKeyringAvailable && !fileSecrets.IsEmpty())
        Save(secrets);
    return secrets;
}

void SecretVault::Save(const DictionaryRef& secrets) {
    // The caller may change `secrets` later, but `knownKeyringContents` must keep what was saved.
    const DictionaryRef content = secrets.Clone();
    const auto store = [&] {
        // Throws if saving would replace secrets that the game hasn't loaded. The keyring may contain some, for example
        // because the player has changed to another desktop environment, which has its own keyring.
        if (!IsKnownContent(keyring->LoadSecretsToReplace()))
            throw IoError("The keyring holds another login by now.");
        // Adds the new secrets to `knownKeyringContents`, so that a later `Save` may replace them in the keyring. This
        // must happen before they are saved: if the keyring doesn't respond in time, saving counts as failed, although
        // the keyring may still store the secrets later. An empty list stays empty, because it tells the next `Read`
        // that the game has neither loaded nor stored anything there.
        if (!knownKeyringContents.IsEmpty() && !IsKnownContent(content))
            knownKeyringContents.Add(content);
        keyring->Save(content);
    };
    if (TryKeyring(store)) {
        knownKeyringContents = ListRef{content};
        if (!mustKeepFile)
            fallback.Delete();
        return;
    }
    // The next `Read` needs this list, to find out whether the keyring has changed.
    const DictionaryRef fileContent = content.Clone();
    if (!knownKeyringContents.IsEmpty())
        fileContent.Set(knownContentsMark, knownKeyringContents);
    fallback.Save(fileContent);
}

bool SecretVault::TryKeyring(const std::function<void()>& action) {
    // After an error, the keyring isn't asked again until the next `SecretVault::Load`, because the game could have
    // to wait each time.
    const bool hasFailedBefore = !keyringError.empty();
    if (!keyring || hasFailedBefore)
        return false;
    isKeyringUnusable = false;
    try {
        action();
        return true;
    } catch (const IoError& error) {
        keyringError = error.what();
        isKeyringUnusable = !dynamic_cast<const KeyringNotReadyError*>(&error);
        Console::Log(Format("The keyring is out of reach. {0}", error));
        return false;
    }
}

bool SecretVault::IsKnownContent(const DictionaryRef& content) const {
    return content.IsEmpty() || std::ranges::count(knownKeyringContents, Value(content)) > 0;
}

} // namespace Engine
