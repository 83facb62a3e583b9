#include "platform/storage/secret_vault.h"

#include "runtime/console.h"
#include "runtime/format.h"

#include <algorithm>

namespace Engine {
namespace {

/// The name under which the file contains `SecretVault::known`, a list of what the keyring may contain.
constexpr const char* knownMark = "known_of_keyring";
/// The name of a flag in the file. The flag is true if the keyring has newer secrets than the file. The game then needs
/// the keyring, and can't continue with the file alone.
constexpr const char* olderMark = "older_than_keyring";
/// Names of values that only earlier builds have written into the file. They are ignored.
constexpr const char* formerMarks[] = {"newer_than_keyring", "follows_keyring"};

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
    known = missed.Get(knownMark).AsOr<ValueList>();
    missed.Remove(knownMark);
    for (const char* mark : formerMarks)
        missed.Remove(mark);
    const bool isOlder = missed.Get(olderMark).AsOr(false);
    missed.Remove(olderMark);
    if (!mayLackSecrets)
        obstacle.clear();
    ValueDictionary held;
    const bool isAnswering = TryKeyring([&] { held = keyring->Load(); });
    const bool lacksSecrets = held.IsEmpty() && keyring && keyring->MayHoldSecrets();
    // Whether the secrets in the file are enough if those in the keyring are missing. There are two such cases. If the
    // game had read the keyring before it wrote the file, the file contains all secrets. If the device no longer has a
    // keyring, the player has already chosen to continue without it.
    const bool hasGoneOn = !known.IsEmpty() || (!missed.IsEmpty() && isGone);
    if (lacksSecrets && !mayLackSecrets && (isOlder || !hasGoneOn))
        throw IoError(isAnswering ? "The login is missing from this device's keyring." : obstacle);
    isFileKept = lacksSecrets;
    const bool hasItsOwn = !Knows(held);
    const ValueDictionary secrets = hasItsOwn ? held.Clone() : missed;
    for (const auto& [name, secret] : missed) {
        isFileKept |= hasItsOwn && held.Get(name) != secret;
        AddUnknown(secrets, name, secret);
    }
    if (hasItsOwn)
        known.Add(held);
    // Saves a flag in the file, which is true if the keyring has newer secrets. This must happen before `Save`: if the
    // keyring fails, `Save` writes the newest secrets into the file, and the flag would then be wrong.
    if (isFileKept && isOlder != hasItsOwn) {
        RunLogged(nullptr, [&] {
            const ValueDictionary content = fallback.LoadOrThrow();
            content.Set(olderMark, hasItsOwn);
            fallback.Save(content);
        });
    }
    if (isAnswering && !missed.IsEmpty())
        Save(secrets);
    return secrets;
}

void SecretVault::Save(const ValueDictionary& secrets) {
    const ValueDictionary content = secrets.Clone();
    const auto store = [&] {
        // Throws if saving would replace secrets that the game hasn't loaded. The keyring may contain some, for example
        // because the player has changed to another desktop environment, which has its own keyring.
        if (!Knows(keyring->LoadReplaced()))
            throw IoError("The keyring holds another login by now.");
        // Adds the new secrets to `known`, so that a later `Save` may replace them in the keyring. This must happen
        // before they are saved: if the keyring doesn't respond in time, saving counts as failed, although the keyring
        // may still store the secrets later.
        if (!known.IsEmpty() && !Knows(secrets))
            known.Add(secrets.Clone());
        keyring->Save(content);
    };
    if (TryKeyring(store)) {
        known = ValueList{content};
        if (!isFileKept)
            fallback.Delete();
        return;
    }
    if (!known.IsEmpty())
        content.Set(knownMark, known);
    fallback.Save(content);
}

bool SecretVault::TryKeyring(const std::function<void()>& action) {
    if (!keyring || !obstacle.empty())
        return false;
    isGone = false;
    try {
        action();
        return true;
    } catch (const IoError& error) {
        obstacle = error.what();
        isGone = !dynamic_cast<const KeyringClosedError*>(&error);
        Console::Log(Format("The keyring is out of reach. {0}", error));
        return false;
    }
}

bool SecretVault::Knows(const ValueDictionary& held) const {
    return held.IsEmpty() || std::ranges::count(known, Value(held)) > 0;
}

} // namespace Engine
