/*
 * Checks how preferences and secrets survive restarts, damaged files, failed saves and keyrings
 * that are locked, emptied or gone. The first tests go through `DeviceStorage`, whose static
 * functions reach the storage that was opened last. The `Secrets` tests instead build a
 * `SecretVault` over a fake keyring and change its state by hand, so one test can play several
 * launches on several desktops. Secrets that cannot reach the keyring wait in the secret file, and
 * a later launch merges them.
 */
#include "platform/storage/device_storage.h"
#include "platform/storage/secret_vault.h"
#include "runtime/clock.h"
#include "tests/support/log_capture.h"
#include "tests/support/temp_folder.h"

#include <gmock/gmock.h>

#include <fstream>

namespace Engine {
namespace {

namespace fs = std::filesystem;
using testing::HasSubstr;
using testing::Not;

class Storage : public testing::Test {
protected:
    // `emplace` destroys the old storage before it makes the new one. That saves waiting changes
    // and gives up the folder, which two storages cannot have open at once.
    void Relaunch() { storage.emplace(folder.Path()); }

    ManualClock clock;
    TempFolder folder;
    fs::path preferenceFile = folder.Path() / "preferences.json";
    fs::path secretFile = folder.Path() / "secrets.json";
    std::optional<DeviceStorage> storage{std::in_place, folder.Path()};
};

TEST_F(Storage, PreferencesAreSavedSoonEvenWhileTheyKeepChanging) {
    for (const float volume : {0.1f, 0.2f, 0.3f}) {
        EXPECT_FALSE(fs::exists(preferenceFile));
        DeviceStorage::Preferences().Set("volume", volume);
        // The checks come 0.4, 0.8 and 1.2 seconds after the first change, and only the third one
        // saves. The wait runs from the first unsaved change. If each change began it anew, it
        // would never get past 0.4 seconds.
        clock.AdvanceSeconds(0.4);
        DeviceStorage::SaveIfDue();
    }
    EXPECT_THAT(ReadFile(preferenceFile), HasSubstr("0.3"));

    DeviceStorage::Preferences().Set("name", "Ada");
    Relaunch();
    EXPECT_EQ(DeviceStorage::Preferences().Get("volume").As<float>(), 0.3f);
    EXPECT_EQ(DeviceStorage::Preferences().Get("name"), "Ada");
}

TEST_F(Storage, RefusesTextsThatAreTooLong) {
    for (KeyValueStore* store : {&DeviceStorage::Preferences(), &DeviceStorage::Secrets()}) {
        store->Set("token", "first");
        store->Set("token", std::string(1'000'001, 'x'));
        EXPECT_EQ(store->Get("token"), "first");
    }
}

TEST_F(Storage, DamagedPreferencesAreSetAsideAndNeverOverwritten) {
    for (const char* damage : {"{\"volume\": 0.", "[]"}) {
        // The storage exists already but reads the file only when first asked, so it still meets
        // the damage. The first text breaks off, and the second is valid JSON but not an object.
        WriteFileAtomically(preferenceFile, damage);
        EXPECT_FALSE(DeviceStorage::Preferences().Contains("volume"));
        DeviceStorage::Preferences().Set("volume", 1);
        Relaunch();
    }
    EXPECT_EQ(ReadFile(folder.Path() / "preferences.json.damaged"), "{\"volume\": 0.");
    EXPECT_EQ(ReadFile(folder.Path() / "preferences.json.damaged-2"), "[]");
}

TEST_F(Storage, ChangesThatCouldNotBeSavedWaitForTheNextSave) {
    DeviceStorage::Preferences().Set("name", "Ada");
    // A folder in the file's place makes the save fail. The change stays waiting, and `Relaunch`
    // saves it once the folder is gone.
    fs::create_directory(preferenceFile);
    LogCapture log;
    DeviceStorage::Save();
    EXPECT_EQ(log.TakeErrors().size(), 1u);
    fs::remove(preferenceFile);
    Relaunch();
    EXPECT_EQ(DeviceStorage::Preferences().Get("name"), "Ada");
}

TEST_F(Storage, SecretsAreSavedAtOncePrivatelyAndPerFolder) {
    DeviceStorage::Preferences().Set("name", "Ada");
    DeviceStorage::Secrets().Set("token", "sesame");
    EXPECT_EQ(fs::status(secretFile).permissions(), fs::perms::owner_read | fs::perms::owner_write);
    Relaunch();
    EXPECT_EQ(DeviceStorage::Secrets().Get("token"), "sesame");
    EXPECT_THAT(ReadFile(preferenceFile), Not(HasSubstr("sesame")));

    const DeviceStorage other(folder.Path() / "other");
    EXPECT_FALSE(DeviceStorage::Secrets().Contains("token"));
}

TEST_F(Storage, RenamingMovesAnExistingValueToTheOtherName) {
    KeyValueStore& secrets = DeviceStorage::Secrets();
    secrets.Set("old_token", "first");
    secrets.Set("new_token", "later");
    secrets.ReplaceKeyPrefix("old_", "new_");
    EXPECT_FALSE(secrets.Contains("old_token"));
    EXPECT_EQ(secrets.Get("new_token"), "first");
    EXPECT_EQ(secrets.Get(SecretVault::NameOfNextValue("new_token")), "later");
}

TEST_F(Storage, AFolderIsForOneGameAndLosesWhatAKilledOneLeftHalfWritten) {
    EXPECT_THROW(DeviceStorage(folder.Path()), IoError);
    const std::string unfinished = "tables.json.a1b2c3" + std::string(halfWrittenExtension);
    // Must stay open during `Relaunch`, which then leaves this folder alone though it cleans the
    // others.
    const DeviceStorage inner(folder.Path() / "inner");
    for (const char* place : {"", "cache", "inner"}) {
        fs::create_directory(folder.Path() / place);
        std::ofstream(folder.Path() / place / unfinished);
    }
    Relaunch();
    EXPECT_FALSE(fs::exists(folder.Path() / unfinished));
    EXPECT_FALSE(fs::exists(folder.Path() / "cache" / unfinished));
    EXPECT_TRUE(fs::exists(folder.Path() / "inner" / unfinished)) << "whose writer may still be at it";
}

// What a fake keyring holds, kept outside it so that it outlasts each launch. Clearing `secrets`
// while `hasStoredSecrets` stays true plays a keyring that has lost its content, or that of
// another desktop.
struct KeyringContent {
    DictionaryRef secrets;
    bool hasStoredSecrets = false;
    bool answers = true;
    bool isRemoved = false;
};

class FakeKeyring final : public Keyring {
public:
    explicit FakeKeyring(KeyringContent& content) : content(content) {}

    DictionaryRef Load() override { return RequireSecrets().Clone(); }
    void Save(const DictionaryRef& values) override {
        RequireSecrets() = values.Clone();
        content.hasStoredSecrets = true;
    }
    bool HasStoredSecrets() const override { return content.hasStoredSecrets; }

private:
    DictionaryRef& RequireSecrets() {
        if (content.isRemoved)
            throw IoError("None here");
        return content.answers ? content.secrets : throw KeyringNotReadyError("Locked");
    }

    KeyringContent& content;
};

class Secrets : public Storage {
protected:
    // Plays a new launch on the same file and keyring, saving without delay. The switch is shared,
    // so it also changes what stores from earlier launches meet.
    KeyValueStore Launch(bool keyringAnswers) {
        keyring.answers = keyringAnswers;
        return {std::make_unique<SecretVault>(std::make_unique<FakeKeyring>(keyring), secretFile), TimeSpan::Zero()};
    }

    KeyringContent keyring;
};

TEST_F(Secrets, SavedWhileTheKeyringWasLockedMoveIntoItLater) {
    Launch(false).Set("token", "first");
    EXPECT_EQ(Launch(false).Get("token"), "first");
    EXPECT_EQ(Launch(true).Get("token"), "first");
    EXPECT_FALSE(fs::exists(secretFile));

    KeyValueStore losesKeyring = Launch(true);
    losesKeyring.Set("ended", 1);
    keyring.answers = false;
    // The keyring was lost while the game ran, so both changes go to the file. The removal must
    // travel too: in the end the keyring holds `token` and `other`, but no longer `ended`.
    losesKeyring.Set("token", "second");
    losesKeyring.Remove("ended");
    Launch(false).Set("other", "kept");
    EXPECT_EQ(Launch(true).Get("token"), "second");
    EXPECT_EQ(Value(keyring.secrets), Value(DictionaryRef{{"token", "second"}, {"other", "kept"}}));
    EXPECT_FALSE(fs::exists(secretFile));
}

TEST_F(Secrets, InALockedKeyringAreNeitherIgnoredNorReplaced) {
    Launch(true).Set("token", "old");
    KeyValueStore locked = Launch(false);
    EXPECT_THROW(locked.Open(), IoError);
    EXPECT_FALSE(fs::exists(secretFile));
    keyring.answers = true;
    EXPECT_EQ(locked.Get("token"), "old") << "when asked again";

    // For `token` the keyring's value wins in spite of the mark in the file, while `device`, which
    // the keyring lacks, is added to it.
    WriteFileAtomically(secretFile, R"({"token": "made unawares", "device": "d", "newer_than_keyring": true})");
    EXPECT_EQ(Launch(true).Get("token"), "old");
    EXPECT_EQ(keyring.secrets.Get("device"), "d");

    WriteFileAtomically(secretFile, "{\"token");
    EXPECT_THROW(Launch(true).Open(), IoError);
    EXPECT_EQ(ReadFile(secretFile), "{\"token");
}

TEST_F(Secrets, OfAGameWithoutItsKeyringNeverReplaceThoseInTheKeyring) {
    Launch(true).Set("token", "old");
    WriteFileAtomically(secretFile, "{\"token");
    KeyValueStore damaged = Launch(true);
    damaged.Salvage();
    EXPECT_EQ(damaged.Get("token"), "old") << "which the keyring still has";

    // Each pass fails to open the secrets and goes on after `Salvage`. The second token replaces
    // the first, so only "newer" turns up beside "old" later.
    for (const char* newToken : {"new", "newer"}) {
        KeyValueStore locked = Launch(false);
        EXPECT_THROW(locked.Open(), IoError);
        locked.Salvage();
        locked.Set("token", newToken);
    }
    KeyValueStore back = Launch(true);
    EXPECT_EQ(back.Get("token"), "old");
    EXPECT_EQ(back.Get(SecretVault::NameOfNextValue("token")), "newer");
    KeyValueStore lockedAgain = Launch(false);
    EXPECT_THROW(lockedAgain.Open(), IoError);
    lockedAgain.Salvage();
    EXPECT_EQ(lockedAgain.Get("token"), "newer");

    keyring.secrets = {};
    KeyValueStore lost = Launch(true);
    EXPECT_THROW(lost.Open(), IoError);
    lost.Salvage();
    lost.Set("token", "next");
    EXPECT_EQ(Launch(true).Get("token"), "next");

    keyring.isRemoved = true;
    KeyValueStore removed = Launch(true);
    EXPECT_THROW(removed.Open(), IoError) << "since another home has been played meanwhile";
    removed.Salvage();
    EXPECT_EQ(removed.Get("token"), "newer");
    // A keyring that is gone fails only until `Salvage`, and the next launch uses the file
    // straight away. A locked one failed again on each launch above.
    EXPECT_EQ(Launch(true).Get("token"), "newer") << "without asking again about what nobody can change";

    // This also sets `answers` and `isRemoved` back to their defaults. The file has the same
    // `token` as the keyring, so it can go.
    keyring = {{{"token", "newer"}, {"other", "kept"}}, true};
    Launch(true).Open();
    EXPECT_FALSE(fs::exists(secretFile)) << "which has nothing of its own";
}

TEST_F(Secrets, OfOneDesktopNeverReplaceThoseOfAnother) {
    Launch(true).Set("token", "first");
    const DictionaryRef first = std::exchange(keyring.secrets, {});
    KeyValueStore elsewhere = Launch(true);
    EXPECT_THROW(elsewhere.Open(), IoError);
    elsewhere.Salvage();
    // The first desktop's keyring returns while this game is still running. The token set next
    // must not overwrite "first" there.
    keyring.secrets = first;
    elsewhere.Set("token", "second");
    KeyValueStore back = Launch(true);
    EXPECT_EQ(back.Get("token"), "first");
    EXPECT_EQ(back.Get(SecretVault::NameOfNextValue("token")), "second");

    // The renewed token belongs to the keyring that `back` has read. It is put beside "third" in
    // the other keyring, but replaces "first" once its own returns.
    keyring.answers = false;
    back.Set("token", "first, renewed");
    const DictionaryRef former = std::exchange(keyring.secrets, {{"token", "third"}});
    KeyValueStore third = Launch(true);
    EXPECT_EQ(third.Get("token"), "third");
    EXPECT_EQ(third.Get(SecretVault::NameOfNextValue("token")), "first, renewed");
    keyring.secrets = former;
    EXPECT_EQ(Launch(true).Get("token"), "first, renewed");
}

} // namespace
} // namespace Engine
