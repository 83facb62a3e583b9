#include "platform/storage/system_keyring.h"

#include "runtime/files.h"
#include "runtime/json.h"
#include "runtime/random.h"

#include <libsecret/secret.h>

#include <future>
#include <thread>

namespace Engine {
namespace {

namespace fs = std::filesystem;

template <class T>
using Owned = std::unique_ptr<T, decltype([](T* object) { g_object_unref(object); })>;

constexpr std::chrono::seconds patience(1);
constexpr std::chrono::seconds patienceForPassword(15);
constexpr const char* entryAttribute = "entry";

// With the name among the terms, gnome-keyring finds nothing that is locked, and a login would be taken for none.
const SecretSchema schema{.name = "pellory.Secrets",
                          .flags = SECRET_SCHEMA_DONT_MATCH_NAME,
                          .attributes = {{entryAttribute, SECRET_SCHEMA_ATTRIBUTE_STRING}}};

/// Asking without a session bus would start one, and leave it running.
void RequireSessionBus() {
    const char* runtimeFolder = std::getenv("XDG_RUNTIME_DIR");
    std::error_code ignored;
    if (!std::getenv("DBUS_SESSION_BUS_ADDRESS") &&
        !(runtimeFolder && fs::exists(fs::path(runtimeFolder) / "bus", ignored)))
        throw IoError("There is no keyring.");
}

/// Runs a blocking request, and gives it up when it outlasts our patience. libsecret may never return from a question
/// that is cancelled. The request is then left behind, so it must own all that it uses.
template <class Answer>
Answer Ask(std::chrono::seconds patience, std::function<Answer(GCancellable*, GError**)> request) {
    const std::shared_ptr<GCancellable> cancellable(g_cancellable_new(), g_object_unref);
    std::packaged_task<Answer()> task([cancellable, request = std::move(request)] {
        GError* error = nullptr;
        const Answer answer = request(cancellable.get(), &error);
        if (const std::unique_ptr<GError, void (*)(GError*)> failure{error, g_error_free})
            throw IoError(std::string("The keyring did not answer: ") + failure->message);
        return answer;
    });
    std::future<Answer> answer = task.get_future();
    std::thread(std::move(task)).detach();
    if (answer.wait_for(patience) == std::future_status::timeout) {
        g_cancellable_cancel(cancellable.get());
        // The next request looks for the service anew: gnome-keyring ends when its question is withdrawn.
        secret_service_disconnect();
        throw IoError("The keyring did not answer in time.");
    }
    return answer.get();
}

/// Without asking the player to unlock it.
bool IsEntryLocked(const std::string& name, GCancellable* cancellable, GError** error) {
    const std::unique_ptr<GList, void (*)(GList*)> found(secret_password_search_sync(&schema, SECRET_SEARCH_NONE,
                                                                                     cancellable, error, entryAttribute,
                                                                                     name.c_str(), nullptr),
                                                         [](GList* items) { g_list_free_full(items, g_object_unref); });
    return found && SECRET_IS_ITEM(found->data) && secret_item_get_locked(SECRET_ITEM(found->data));
}

/// Whether something can be stored without asking the player for a password.
bool IsKeyringOpen(GCancellable* cancellable, GError** error) {
    const Owned<SecretService> service(secret_service_get_sync(SECRET_SERVICE_NONE, cancellable, error));
    const Owned<SecretCollection> keyring(
        service ? secret_collection_for_alias_sync(service.get(), SECRET_COLLECTION_DEFAULT, SECRET_COLLECTION_NONE,
                                                   cancellable, error)
                : nullptr);
    return keyring && !secret_collection_get_locked(keyring.get());
}

} // namespace

ValueDictionary SystemKeyring::Load() {
    if (!MayHoldSecrets() && !fs::exists(UnusedMarkFile()))
        return {};
    RequireSessionBus();
    const bool mayAskPlayer = std::exchange(wasRead, true);
    using Text = std::shared_ptr<char>;
    const auto read = [name = EntryName(), mayAskPlayer](GCancellable* cancellable, GError** error) {
        Text text;
        const bool isLocked = !mayAskPlayer && IsEntryLocked(name, cancellable, error);
        if (!isLocked && !*error)
            text.reset(secret_password_lookup_sync(&schema, cancellable, error, entryAttribute, name.c_str(), nullptr),
                       secret_password_free);
        // One that the player declines to unlock reads as none.
        if (isLocked || (!text && !*error && IsEntryLocked(name, cancellable, error)))
            throw IoError("The keyring is locked.");
        return text;
    };
    const Text text = Ask<Text>(mayAskPlayer ? patienceForPassword : patience, read);
    return Json::TryParse(text ? text.get() : "").value_or(Value()).AsOr<ValueDictionary>();
}

bool SystemKeyring::MayHoldSecrets() const {
    return fs::exists(MarkFile());
}

void SystemKeyring::Save(const ValueDictionary& secrets) {
    RequireSessionBus();
    const std::string label = "Pellory login (" + dataFolder.string() + ")";
    const auto store = [name = EntryName(), label, content = Json::Write(secrets)](GCancellable* cancellable,
                                                                                   GError** error) {
        return IsKeyringOpen(cancellable, error) &&
               secret_password_store_sync(&schema, SECRET_COLLECTION_DEFAULT, label.c_str(), content.c_str(),
                                          cancellable, error, entryAttribute, name.c_str(), nullptr);
    };
    const bool isStored = Ask<bool>(patience, store);
    if (!isStored)
        throw IoError("The keyring did not take the secrets.");
    if (!MayHoldSecrets())
        fs::rename(UnusedMarkFile(), MarkFile());
}

std::string SystemKeyring::EntryName() const {
    // The path keeps a copied folder apart from its original; the mark, a new folder from a deleted one.
    const fs::path mark = MayHoldSecrets() ? MarkFile() : UnusedMarkFile();
    if (!fs::exists(mark))
        WriteFileAtomically(mark, Random::Shared().NextUuid());
    return dataFolder.string() + "#" + ReadFile(mark);
}

} // namespace Engine
