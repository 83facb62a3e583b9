#include "platform/storage/secret_vault.h"

#include "runtime/console.h"
#include "runtime/format.h"

#include <algorithm>

namespace Engine {
namespace {

/// In the file: what the keyring held that its secrets were made from.
constexpr const char* knownMark = "known_of_keyring";
/// In a file that is kept: whether the keyring's own have been in use since.
constexpr const char* olderMark = "older_than_keyring";
/// Earlier builds only said that there was something.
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
    // Whoever has gone on without them before is only asked again while there is a keyring, or once it has been back.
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
    // Before saving, which replaces the file if the keyring takes nothing. On a full disk the game goes on without it.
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
        // It may be another desktop's by now, or back after all.
        if (!Knows(keyring->LoadReplaced()))
            throw IoError("The keyring holds another login by now.");
        // This may still arrive there if the keyring gives no answer.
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
