#include "platform/storage/system_keyring.h"

#include "runtime/console.h"
#include "runtime/files.h"
#include "runtime/json.h"
#include "runtime/random.h"
#include "runtime/text.h"

#include <libsecret/secret.h>

#include <thread>

namespace Engine {
namespace {

namespace fs = std::filesystem;

struct Unref {
    void operator()(void* object) const { g_object_unref(object); }
};
template <class T>
using Owned = std::unique_ptr<T, Unref>;

/// How long to wait for the keyring. This is enough even if the desktop is just starting it.
constexpr std::chrono::seconds maxWaitForKeyring(3);
constexpr const char* entryAttribute = "entry";

// Searches don't use the name of the schema. If they did, gnome-keyring wouldn't find locked entries, and the game
// would assume that there is no login.
const SecretSchema schema{.name = "pellory.Secrets",
                          .flags = SECRET_SCHEMA_DONT_MATCH_NAME,
                          .attributes = {{entryAttribute, SECRET_SCHEMA_ATTRIBUTE_STRING}}};

/// Throws `IoError` if there is no session bus. Without this check, libsecret would start one, which would keep
/// running.
void RequireSessionBus() {
    const char* runtimeFolder = std::getenv("XDG_RUNTIME_DIR");
    std::error_code ignored;
    if (!std::getenv("DBUS_SESSION_BUS_ADDRESS") &&
        !(runtimeFolder && fs::exists(fs::path(runtimeFolder) / "bus", ignored)))
        throw IoError("This device has no keyring.");
}

/// Runs a request on a new thread. The request may never end, and the caller may stop waiting for it. So the request
/// must own everything that it uses.
template <class Request>
std::future<std::invoke_result_t<Request>> StartOnNewThread(Request request) {
    // Makes libsecret connect again. Otherwise, it could still use its connection to a keyring that has ended.
    secret_service_disconnect();
    std::packaged_task<std::invoke_result_t<Request>()> task([request = std::move(request)] {
        RequireSessionBus();
        return request();
    });
    auto answer = task.get_future();
    std::thread(std::move(task)).detach();
    return answer;
}

template <class Request>
auto Await(Request request) {
    auto answer = StartOnNewThread(std::move(request));
    if (answer.wait_for(maxWaitForKeyring) == std::future_status::timeout)
        throw KeyringNotReadyError("The keyring does not answer.");
    return answer.get();
}

/// Calls a function of libsecret. If the function returns an error, throws it as an `IoError`.
template <class Function>
auto CallOrThrow(Function function) {
    GError* error = nullptr;
    const auto answer = function(&error);
    if (const std::unique_ptr<GError, void (*)(GError*)> failure{error, g_error_free})
        throw IoError(std::string("The keyring says: ") + failure->message);
    return answer;
}

/// Returns null if there is no entry with this name.
Owned<SecretRetrievable> FindEntry(const std::string& name, SecretSearchFlags flags) {
    const std::unique_ptr<GList, void (*)(GList*)> found(
        CallOrThrow([&](GError** error) {
            return secret_password_search_sync(&schema, flags, nullptr, error, entryAttribute, name.c_str(), nullptr);
        }),
        g_list_free);
    return Owned<SecretRetrievable>(found ? SECRET_RETRIEVABLE(found->data) : nullptr);
}

/// Returns the entry for the first name that has one, or null. `names` contains one name in each line.
Owned<SecretRetrievable> FindFirstEntry(const std::string& names, SecretSearchFlags flags) {
    for (const std::string& name : Split(names, "\n")) {
        if (Owned<SecretRetrievable> entry = FindEntry(name, flags))
            return entry;
    }
    return nullptr;
}

/// Returns the content of the entry, or "{}" if there is no entry. `names` contains one name in each line, and the
/// first one that has an entry counts. If the entry is locked, throws an error instead of asking the player for the
/// password.
std::string ReadEntry(const std::string& names) {
    const Owned<SecretRetrievable> entry = FindFirstEntry(names, SECRET_SEARCH_NONE);
    if (!entry)
        return "{}";
    // libsecret can also store its entries in a file instead of a keyring. These aren't items, and are never locked.
    if (SECRET_IS_ITEM(entry.get()) && secret_item_get_locked(SECRET_ITEM(entry.get())))
        throw KeyringNotReadyError("The keyring is locked.");
    const std::unique_ptr<SecretValue, void (*)(void*)> secret(
        CallOrThrow(
            [&](GError** error) { return secret_retrievable_retrieve_secret_sync(entry.get(), nullptr, error); }),
        secret_value_unref);
    const char* text = secret ? secret_value_get_text(secret.get()) : nullptr;
    // An empty text isn't valid JSON, so the entry then counts as damaged.
    return text ? text : "";
}

/// Replaces the content of an entry. The entry remains in its keyring, even if another keyring is now the default one.
bool Replace(SecretItem* entry, const std::string& content) {
    if (secret_item_get_locked(entry))
        throw KeyringNotReadyError("The keyring is locked.");
    const std::unique_ptr<SecretValue, void (*)(void*)> secret(secret_value_new(content.c_str(), -1, "text/plain"),
                                                               secret_value_unref);
    return CallOrThrow(
        [&](GError** error) { return secret_item_set_secret_sync(entry, secret.get(), nullptr, error); });
}

bool Add(const std::string& name, const std::string& label, const std::string& content) {
    const Owned<SecretService> service(
        CallOrThrow([](GError** error) { return secret_service_get_sync(SECRET_SERVICE_NONE, nullptr, error); }));
    const Owned<SecretCollection> keyring(CallOrThrow([&](GError** error) {
        return secret_collection_for_alias_sync(service.get(), SECRET_COLLECTION_DEFAULT, SECRET_COLLECTION_NONE,
                                                nullptr, error);
    }));
    // If the keyring is locked, libsecret would ask the player for the password.
    if (!keyring || secret_collection_get_locked(keyring.get()))
        throw KeyringNotReadyError("The keyring is locked.");
    return CallOrThrow([&](GError** error) {
        return secret_password_store_sync(&schema, SECRET_COLLECTION_DEFAULT, label.c_str(), content.c_str(), nullptr,
                                          error, entryAttribute, name.c_str(), nullptr);
    });
}

/// Replaces the entry, or adds it if it is missing. If the keyring is locked, throws an error instead of asking the
/// player for the password.
void StoreEntry(const std::string& name, const std::string& label, const std::string& content) {
    const Owned<SecretRetrievable> entry = FindEntry(name, SECRET_SEARCH_NONE);
    const bool isStored =
        SECRET_IS_ITEM(entry.get()) ? Replace(SECRET_ITEM(entry.get()), content) : Add(name, label, content);
    if (!isStored)
        throw IoError("The keyring didn't save the login.");
}

/// Whether the names of the entries contain the path of the data folder. Earlier builds didn't save this path.
bool HasFolderPath(const std::string& entryNameLines) {
    return Contains(entryNameLines, "#");
}

std::string FirstLineOf(const std::string& text) {
    return text.substr(0, text.find('\n'));
}

} // namespace

DictionaryRef SystemKeyring::Load() {
    if (!HasStoredSecrets())
        return {};
    // A file in the data folder contains the names of the keyring's entries that may have the login, one in each line.
    const std::string content = Await([names = LoadEntryNames()] { return ReadEntry(names); });
    const std::optional<Value> secrets = Json::TryParse(content);
    if (!secrets || !secrets->IsDictionary())
        throw IoError("The login in the keyring is damaged.");
    hasFoundSecrets = !secrets->AsDictionary().IsEmpty();
    // Earlier builds saved an entry's name without the path of the data folder. `LoadEntryNames` adds the path, and
    // this writes it into the file, because it will be unknown after the folder is moved.
    const bool isFolderPathSaved = HasFolderPath(ReadFile(EntryNameFile()));
    if (hasFoundSecrets && !isFolderPathSaved)
        RunAndLogErrors(/*context=*/nullptr, [&] { WriteFileAtomically(EntryNameFile(), LoadEntryNames()); });
    return secrets->AsDictionary();
}

DictionaryRef SystemKeyring::LoadSecretsToReplace() {
    // After the data folder was copied or moved, `Load` reads the keyring's entry for the old path. `Save` doesn't
    // replace this entry, but adds one for the new path. So if `Load` has found secrets there, `Save` replaces none.
    return IsOfThisFolder(LoadEntryNames()) || !hasFoundSecrets ? Load() : DictionaryRef();
}

bool SystemKeyring::IsOfThisFolder(const std::string& entryNameLines) const {
    // The first line is the name of the current entry: the path of its data folder, a "#" and an id.
    const size_t endOfLine = entryNameLines.find('\n');
    const size_t endOfPath = entryNameLines.rfind('#', endOfLine);
    return entryNameLines.substr(0, endOfPath) == dataFolder.string();
}

std::future<void> SystemKeyring::Unlock() {
    return StartOnNewThread([names = LoadEntryNames()] { FindFirstEntry(names, SECRET_SEARCH_UNLOCK); });
}

void SystemKeyring::Save(const DictionaryRef& secrets) {
    const std::string previousNameLines = LoadEntryNames();
    // Adds a new entry if the data folder has none yet. Also adds one if the folder was copied or moved, because the
    // existing entry belongs to the folder at the old path.
    const std::string entryNameLines =
        IsOfThisFolder(previousNameLines) ? previousNameLines : LoadOrCreatePendingNames();
    const std::string currentName = FirstLineOf(entryNameLines);
    Await([currentName, label = "Pellory login (" + dataFolder.string() + ")", content = Json::Write(secrets)] {
        StoreEntry(currentName, label, content);
    });
    // This comes last, so that the `EntryNameFile` doesn't name an entry before it exists.
    if (entryNameLines != previousNameLines)
        fs::rename(PendingEntryNameFile(), EntryNameFile());
}

std::string SystemKeyring::LoadOrCreatePendingNames() const {
    // The file's first line is the name of a new entry, and the other lines are the names of earlier entries. If the
    // keyring hasn't confirmed the new entry, it may still have created it. So its name is used again, unless the data
    // folder was copied or moved since then.
    std::string entryNameLines = fs::exists(PendingEntryNameFile()) ? ReadFile(PendingEntryNameFile()) : "";
    if (!IsOfThisFolder(entryNameLines)) {
        entryNameLines = dataFolder.string() + "#" + Random::Shared().NextUuid();
        // Each desktop environment may have its own keyring, and some of these may only have an earlier entry.
        if (HasStoredSecrets())
            entryNameLines += "\n" + LoadEntryNames();
        WriteFileAtomically(PendingEntryNameFile(), entryNameLines);
    }
    return entryNameLines;
}

bool SystemKeyring::HasStoredSecrets() const {
    return fs::exists(EntryNameFile());
}

std::string SystemKeyring::LoadEntryNames() const {
    if (!HasStoredSecrets())
        return "";
    const std::string names = ReadFile(EntryNameFile());
    // Each line is the name of an entry: the path of its data folder, a "#" and an id. Earlier builds only wrote the id
    // of a single entry, so the rest is added here.
    return HasFolderPath(names) ? names : dataFolder.string() + "#" + names;
}

} // namespace Engine
