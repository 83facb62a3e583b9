#include "platform/storage/secret_vault.h"

#include "runtime/console.h"
#include "runtime/format.h"

#include <algorithm>

namespace Engine {
namespace {

/// The name under which the file contains `SecretVault::knownKeyringContents`.
constexpr const char* knownKeyringContentsMark = "known_of_keyring";
/// The name of a flag in the file. If the flag is true, the game has found something in the keyring that it didn't know
/// when it wrote the file. The file may then lack secrets, so `Load` doesn't accept it alone while the keyring is
/// unavailable.
constexpr const char* incompleteFileMark = "older_than_keyring";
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

/// Whether the keyring has all secrets of the file, under the same names.
bool HasAllSecrets(const DictionaryRef& keyringSecrets, const DictionaryRef& fileSecrets) {
    return std::ranges::all_of(fileSecrets,
                               [&](const auto& each) { return keyringSecrets.Get(each.key) == each.value; });
}

/// Returns all secrets. If both places have a different secret under one name, the file's secret gets another name,
/// such as "other token".
DictionaryRef Merge(const DictionaryRef& keyringSecrets, const DictionaryRef& fileSecrets) {
    const DictionaryRef secrets = keyringSecrets.Clone();
    for (const auto& [originalName, secret] : fileSecrets) {
        std::string name = originalName;
        while (secrets.Contains(name) && secrets.Get(name) != secret)
            name = SecretVault::NameOfNextValue(name);
        secrets.Set(name, secret);
    }
    return secrets;
}

} // namespace

struct SecretVault::FileContent {
    DictionaryRef secrets;
    /// The value of `SecretVault::knownKeyringContents` when the game wrote the file.
    ListRef knownKeyringContents;
    /// The value of the `incompleteFileMark`.
    bool isMarkedIncomplete;
};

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

SecretVault::FileContent SecretVault::LoadFile() {
    // Besides the secrets, the file can contain marks about the keyring. This removes them from `secrets`.
    const DictionaryRef secrets = fallback.LoadOrThrow();
    const ListRef keyringContentsKnownWhenSaved = TakeMark(secrets, knownKeyringContentsMark).AsOrDefault<ListRef>();
    const bool isMarkedIncomplete = TakeMark(secrets, incompleteFileMark).AsOr(false);
    for (const char* mark : formerMarks)
        secrets.Remove(mark);
    return {secrets, keyringContentsKnownWhenSaved, isMarkedIncomplete};
}

// Combines the secrets in the keyring with those in the file. There is only a file if the game couldn't save in the
// keyring at some time. Usually, this only returns the keyring's secrets.
//
// For example, the keyring contains a login. While it is locked, the player chooses to continue without it, and gets
// another login, which is stored in the file. After the keyring was unlocked, this returns both.
DictionaryRef SecretVault::Read(bool acceptsMissingSecrets) {
    const FileContent file = LoadFile();
    knownKeyringContents = file.knownKeyringContents;

    // `TryKeyring` does nothing after an error. So this forgets the error, unless the player has chosen to continue
    // without the secrets that can't be read.
    if (!acceptsMissingSecrets)
        keyringError.clear();
    DictionaryRef keyringSecrets;
    const bool isKeyringAvailable = TryKeyring([&] { keyringSecrets = keyring->Load(); });
    // A locked keyring has stored secrets, but `Load` doesn't return them.
    const bool areKeyringSecretsMissing = keyringSecrets.IsEmpty() && keyring && keyring->HasStoredSecrets();
    const bool isFileEnough = !file.isMarkedIncomplete && CanStandInForKeyring(file.secrets);
    if (areKeyringSecretsMissing && !isFileEnough && !acceptsMissingSecrets)
        throw IoError(isKeyringAvailable ? "The login is missing from this device's keyring." : keyringError);

    const DictionaryRef secrets = Combine(file, keyringSecrets, areKeyringSecretsMissing);
    // Stores the file's secrets in the keyring, too. If this fails, `Save` writes all of `secrets` into the file.
    if (isKeyringAvailable && !file.secrets.IsEmpty())
        Save(secrets);
    return secrets;
}

// Returns the secrets from both places, or only those in the file if `keyringSecrets` has nothing new. Also updates
// `isFileStillNeeded`, `knownKeyringContents` and the file's `incompleteFileMark`.
DictionaryRef SecretVault::Combine(const FileContent& file, const DictionaryRef& keyringSecrets,
                                   bool areKeyringSecretsMissing) {
    // The file is based on all contents of the keyring that the game knew when it wrote the file, so these aren't new.
    // An empty or unavailable keyring has nothing new either.
    const bool hasKeyringNewSecrets = !IsKnownKeyringContent(keyringSecrets);
    const bool areFileSecretsInKeyring = HasAllSecrets(keyringSecrets, file.secrets);
    // If the keyring has a new login and lacks that of the file, or should have a login but returned none, `Save` keeps
    // the file. The player can then still use it while the keyring is unavailable. The mark says whether the keyring
    // had new secrets.
    isFileStillNeeded = areKeyringSecretsMissing || (hasKeyringNewSecrets && !areFileSecretsInKeyring);
    if (isFileStillNeeded && hasKeyringNewSecrets != file.isMarkedIncomplete)
        RunAndLogErrors(/*context=*/nullptr, [&] { SetMark(fallback, incompleteFileMark, hasKeyringNewSecrets); });
    if (!hasKeyringNewSecrets)
        return file.secrets;
    knownKeyringContents.Add(keyringSecrets);
    return Merge(keyringSecrets, file.secrets);
}

bool SecretVault::CanStandInForKeyring(const DictionaryRef& fileSecrets) const {
    // If the game knew contents of the keyring when it wrote the file, the file is based on them.
    if (KnowsKeyringContents())
        return true;
    // Waiting for an unusable keyring is useless, so any secrets in the file are enough.
    return !fileSecrets.IsEmpty() && isKeyringUnusable;
}

// Saves a copy, because the caller may change `secrets` later, but `knownKeyringContents` must keep what was saved.
void SecretVault::Save(const DictionaryRef& secrets) {
    const DictionaryRef content = secrets.Clone();
    const auto store = [&] {
        // The keyring may contain secrets that the game hasn't loaded, for example because another keyring has taken
        // its place since the latest `Load`.
        if (!IsKnownKeyringContent(keyring->LoadSecretsToReplace()))
            throw IoError("The keyring holds another login by now.");
        // This comes before saving: if the keyring doesn't respond in time, saving counts as failed, although the
        // keyring may still store the secrets later. If no content is known yet, this adds nothing: after a failed
        // attempt, the file must not count as based on the keyring's secrets.
        if (KnowsKeyringContents() && !IsKnownKeyringContent(content))
            knownKeyringContents.Add(content);
        keyring->Save(content);
    };
    if (TryKeyring(store)) {
        knownKeyringContents = ListRef{content};
        if (!isFileStillNeeded)
            fallback.Delete();
        return;
    }
    const DictionaryRef fileContent = content.Clone();
    if (KnowsKeyringContents())
        fileContent.Set(knownKeyringContentsMark, knownKeyringContents);
    fallback.Save(fileContent);
}

bool SecretVault::TryKeyring(const std::function<void()>& action) {
    // After an error, this does nothing until the next `SecretVault::Load`, because the game could have to wait each
    // time.
    const bool hasFailedBefore = !keyringError.empty();
    if (!keyring || hasFailedBefore)
        return false;
    isKeyringUnusable = false;
    try {
        action();
        return true;
    } catch (const IoError& error) {
        keyringError = error.what();
        const bool mayWorkLater = dynamic_cast<const KeyringNotReadyError*>(&error);
        isKeyringUnusable = !mayWorkLater;
        Console::Log(Format("The keyring is out of reach. {0}", error));
        return false;
    }
}

bool SecretVault::IsKnownKeyringContent(const DictionaryRef& keyringSecrets) const {
    return keyringSecrets.IsEmpty() || std::ranges::count(knownKeyringContents, Value(keyringSecrets)) > 0;
}

} // namespace Engine
