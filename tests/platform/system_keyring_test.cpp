#include "platform/storage/device_storage.h"
#include "platform/storage/secret_vault.h"
#include "runtime/files.h"
#include "runtime/format.h"
#include "tests/support/temp_folder.h"

#include <gmock/gmock.h>
#include <sys/stat.h>

/// Makes the leak sanitizer ignore GLib. Its D-Bus client leaks some memory when a thread that has made a request ends.
extern "C" const char* __lsan_default_suppressions() {
    return "leak:libglib-2.0.so";
}

namespace Engine {
namespace {

/// The settings of a session bus that starts no services by itself.
constexpr const char* busSettings = R"(<busconfig>
  <listen>unix:tmpdir=/tmp</listen>
  <policy context="default"><allow own="*"/><allow send_destination="*"/><allow receive_sender="*"/></policy>
</busconfig>)";

/// A desktop session with gnome-keyring. If the keyring asks for a password, nobody enters it.
class Desktop {
public:
    Desktop() {
        EXPECT_EQ(mkfifo(answer.c_str(), 0600), 0);
        WriteFileAtomically(home.Path() / "bus.xml", busSettings);
        const std::string command = Format("HOME={0} XDG_DATA_HOME={0} XDG_RUNTIME_DIR={0} "
                                           "dbus-run-session --config-file={0}/bus.xml -- sh 2>/dev/null",
                                           home.Path().string());
        session = popen(command.c_str(), "w");
        setenv("DBUS_SESSION_BUS_ADDRESS", Ask("echo $DBUS_SESSION_BUS_ADDRESS").c_str(), 1);
    }
    Desktop(const Desktop&) = delete;
    Desktop& operator=(const Desktop&) = delete;
    ~Desktop() {
        pclose(session);
        unsetenv("DBUS_SESSION_BUS_ADDRESS");
    }

    /// Runs a shell command in this desktop session, and returns the first line of its output.
    std::string Ask(const std::string& command) {
        std::fputs(Format("({0}) >{1}\n", command, answer.string()).c_str(), session);
        std::fflush(session);
        // Reads until the command has closed the pipe. Otherwise, the next call of `Ask` could still be connected to
        // this command, and miss the output of its own.
        const std::string text = ReadFile(answer);
        return text.substr(0, text.find('\n'));
    }

    /// Starts the keyring unlocked, as if somebody had logged in with their password. Each name stands for a separate
    /// keyring.
    void OpenKeyring(const std::string& name = "usual") { StartKeyring("--unlock", name); }
    /// Starts the keyring locked, as if the desktop had logged in without asking for a password.
    void LockKeyring() { StartKeyring("--components=secrets"); }

    void SendToKeyring(const std::string& signal) {
        Ask(Format("kill -{0} $(dbus-send --print-reply=literal --dest=org.freedesktop.DBus / "
                   "org.freedesktop.DBus.GetConnectionUnixProcessID string:org.freedesktop.secrets | cut -c 11-); echo",
                   signal));
    }

private:
    void StartKeyring(const std::string& option, const std::string& name = "usual") {
        SendToKeyring("KILL");
        EXPECT_EQ(Ask("echo password | XDG_DATA_HOME=$HOME/" + name + " gnome-keyring-daemon --components=secrets " +
                      option + " >/dev/null; gdbus wait --session --timeout 60 org.freedesktop.secrets; echo $?"),
                  "0");
    }

    TempFolder home;
    std::filesystem::path answer = home.Path() / "answer";
    FILE* session;
};

class SystemKeyringTest : public testing::Test {
protected:
    static void SetUpTestSuite() { desktop.emplace(); }
    static void TearDownTestSuite() { desktop.reset(); }

    KeyValueStore& Launch(const std::filesystem::path& dataFolder) {
        game.reset();
        game.emplace(dataFolder, SecretPlace::SystemKeyring);
        return DeviceStorage::Secrets();
    }

    /// All tests share one session, because a process connects to only one session bus.
    static inline std::optional<Desktop> desktop;

    TempFolder folder;
    std::optional<DeviceStorage> game;
};

struct State {
    const char* name;
    std::function<void(Desktop&)> Begin;
    bool isReadable = false;
};

const State states[] = {
    {"open", [](Desktop&) {}, true},
    {"locked", [](Desktop& desktop) { desktop.LockKeyring(); }},
    {"refusing",
     [](Desktop& desktop) {
         desktop.LockKeyring();
         DeviceStorage::Secrets().Unlock().wait();
     }},
    {"dying", [](Desktop& desktop) { desktop.SendToKeyring("KILL"); }},
    {"frozen", [](Desktop& desktop) { desktop.SendToKeyring("STOP"); }},
};

TEST_F(SystemKeyringTest, HasTheLoginAgainWhateverHappensToIt) {
    for (const State& state : states) {
        SCOPED_TRACE(state.name);
        desktop->OpenKeyring();
        const std::filesystem::path data = folder.Path() / state.name;
        Launch(data).Set("token", "first");

        Launch(data).Open();
        state.Begin(*desktop);
        DeviceStorage::Secrets().Set("token", "renewed");
        desktop->OpenKeyring();
        EXPECT_EQ(Launch(data).Get("token"), "renewed") << "by a game that was running";

        Launch(data);
        state.Begin(*desktop);
        if (!state.isReadable) {
            EXPECT_THROW(DeviceStorage::Secrets().Open(), IoError);
            DeviceStorage::Secrets().Salvage();
            DeviceStorage::Secrets().Set("token", "drawn");
            desktop->OpenKeyring();
            EXPECT_EQ(Launch(data).Get(SecretVault::NameOfNextValue("token")), "drawn");
        }
        EXPECT_EQ(DeviceStorage::Secrets().Get("token"), "renewed");
    }
}

TEST_F(SystemKeyringTest, ReplacesWhatASlowKeyringHasStoredAfterAll) {
    const auto findEntries = [] {
        return desktop->Ask("gdbus call --session -d org.freedesktop.secrets -o /org/freedesktop/secrets "
                            "-m org.freedesktop.Secret.Service.SearchItems \"{'xdg:schema': 'pellory.Secrets'}\"");
    };
    desktop->OpenKeyring();
    const std::string before = findEntries();
    Launch(folder.Path());
    desktop->SendToKeyring("STOP");
    DeviceStorage::Secrets().Set("token", "first");
    desktop->SendToKeyring("CONT");
    std::string entries = before;
    while (entries == before)
        entries = findEntries();
    Launch(folder.Path()).Set("token", "renewed");
    EXPECT_EQ(findEntries(), entries);
    EXPECT_EQ(Launch(folder.Path()).Get("token"), "renewed");
}

TEST_F(SystemKeyringTest, KnowsAFolderThatWasMovedAndTellsACopyFromItsOriginal) {
    desktop->OpenKeyring();
    const std::filesystem::path data = folder.Path() / "data";
    const std::filesystem::path moved = folder.Path() / "moved";
    const std::filesystem::path copy = folder.Path() / "copy";
    Launch(data).Set("token", "first");
    // This turns the file into one of an earlier version of the game, which wrote it without the part up to "#".
    const std::string mark = ReadFile(data / "keyring_mark");
    WriteFileAtomically(data / "keyring_mark", mark.substr(mark.find('#') + 1));
    Launch(data).Open();
    desktop->OpenKeyring("another");
    EXPECT_THROW(Launch(data).Open(), IoError);
    DeviceStorage::Secrets().Salvage();
    DeviceStorage::Secrets().Set("token", "elsewhere");
    desktop->OpenKeyring();
    game.reset();
    std::filesystem::rename(data, moved);
    std::filesystem::copy(moved, copy);
    EXPECT_EQ(Launch(copy).Get("token"), "first");
    DeviceStorage::Secrets().Set("token", "of the copy");
    EXPECT_EQ(Launch(moved).Get("token"), "first");
    EXPECT_EQ(Launch(copy).Get("token"), "of the copy");
    desktop->OpenKeyring("another");
    EXPECT_EQ(Launch(copy).Get("token"), "elsewhere");

    Launch(data).Set("token", "of a new game in its former place");
    desktop->OpenKeyring("third");
    EXPECT_THROW(Launch(moved).Open(), IoError);
    DeviceStorage::Secrets().Salvage();
    desktop->OpenKeyring();
    DeviceStorage::Secrets().Set("token", "drawn meanwhile");
    EXPECT_EQ(Launch(moved).Get("token"), "first");
}

TEST_F(SystemKeyringTest, KeepsTheLoginOfACopyThatIsPlayedBesideItsOriginal) {
    desktop->OpenKeyring();
    const std::filesystem::path data = folder.Path() / "data";
    const std::filesystem::path copy = folder.Path() / "copy";
    Launch(data).Set("token", "first");
    game.reset();
    std::filesystem::copy(data, copy);
    Launch(copy).Open();
    {
        const DeviceStorage original(data, SecretPlace::SystemKeyring);
        DeviceStorage::Secrets().Set("token", "of the original");
    }
    DeviceStorage::Secrets().Set("token", "of the copy");
    EXPECT_EQ(Launch(copy).Get("token"), "of the copy");
}

TEST_F(SystemKeyringTest, LeavesTheLoginInItsKeyringWhenAnotherBecomesTheDefaultOne) {
    desktop->OpenKeyring();
    const std::filesystem::path data = folder.Path() / "data";
    Launch(data).Set("token", "first");
    // Makes a temporary keyring the default one. It is deleted when the session ends.
    desktop->Ask("gdbus call --session -d org.freedesktop.secrets -o /org/freedesktop/secrets "
                 "-m org.freedesktop.Secret.Service.SetAlias default /org/freedesktop/secrets/collection/session");
    Launch(data).Set("token", "renewed");
    desktop->OpenKeyring();
    EXPECT_EQ(Launch(data).Get("token"), "renewed");
}

} // namespace
} // namespace Engine
