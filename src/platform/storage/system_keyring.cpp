#include "platform/storage/system_keyring.h"

#include "runtime/files.h"
#include "runtime/json.h"
#include "runtime/random.h"

#include <libsecret/secret.h>

#include <future>

namespace Engine {
namespace {

namespace fs = std::filesystem;

constexpr std::chrono::seconds patience(1);
constexpr std::chrono::seconds patienceForPassword(15);
constexpr const char* entryAttribute = "entry";

const SecretSchema schema{.name = "pellory.Secrets",
                          .flags = SECRET_SCHEMA_NONE,
                          .attributes = {{entryAttribute, SECRET_SCHEMA_ATTRIBUTE_STRING}}};

/// Asking without a session bus would start one, and leave it running.
bool HasSessionBus() {
    const char* runtimeFolder = std::getenv("XDG_RUNTIME_DIR");
    std::error_code ignored;
    return std::getenv("DBUS_SESSION_BUS_ADDRESS") ||
           (runtimeFolder && fs::exists(fs::path(runtimeFolder) / "bus", ignored));
}

/// Runs a blocking request, and cancels it when it outlasts our patience.
void Ask(std::chrono::seconds patience, const std::function<void(GCancellable*, GError**)>& request) {
    if (!HasSessionBus())
        throw IoError("There is no keyring.");
    const std::unique_ptr<GCancellable, void (*)(void*)> cancellable(g_cancellable_new(), g_object_unref);
    GError* error = nullptr;
    std::future<void> answer = std::async(std::launch::async, request, cancellable.get(), &error);
    if (answer.wait_for(patience) == std::future_status::timeout)
        g_cancellable_cancel(cancellable.get());
    answer.get();
    if (const std::unique_ptr<GError, void (*)(GError*)> failure{error, g_error_free})
        throw IoError(std::string("The keyring did not answer: ") + failure->message);
}

/// Also finds an entry that is locked, which reads as none when the player declines to unlock it.
bool HasEntry(const std::string& name, GCancellable* cancellable, GError** error) {
    const std::unique_ptr<GList, void (*)(GList*)> found(secret_password_search_sync(&schema, SECRET_SEARCH_NONE,
                                                                                     cancellable, error, entryAttribute,
                                                                                     name.c_str(), nullptr),
                                                         [](GList* items) { g_list_free_full(items, g_object_unref); });
    return found != nullptr;
}

} // namespace

ValueDictionary SystemKeyring::Load() {
    if (!MayHoldSecrets() && !fs::exists(UnusedMarkFile()))
        return {};
    std::unique_ptr<char, void (*)(char*)> text(nullptr, secret_password_free);
    bool isLocked = false;
    Ask(std::exchange(wasRead, true) ? patienceForPassword : patience, [&](GCancellable* cancellable, GError** error) {
        const std::string name = EntryName();
        text.reset(secret_password_lookup_sync(&schema, cancellable, error, entryAttribute, name.c_str(), nullptr));
        if (!text && !*error)
            isLocked = HasEntry(name, cancellable, error);
    });
    if (isLocked)
        throw IoError("The keyring is locked.");
    return Json::TryParse(text ? text.get() : "").value_or(Value()).AsOr<ValueDictionary>();
}

bool SystemKeyring::MayHoldSecrets() const {
    return fs::exists(MarkFile());
}

void SystemKeyring::Save(const ValueDictionary& secrets) {
    const std::string label = "Pellory login (" + dataFolder.string() + ")";
    bool isStored = false;
    Ask(patience, [&](GCancellable* cancellable, GError** error) {
        isStored =
            secret_password_store_sync(&schema, SECRET_COLLECTION_DEFAULT, label.c_str(), Json::Write(secrets).c_str(),
                                       cancellable, error, entryAttribute, EntryName().c_str(), nullptr);
    });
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
