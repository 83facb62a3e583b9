#pragma once

#include "net/response_hook.h"

#include <mutex>

namespace Nuvo {

/// Response hooks take the members of an answer; meta hooks take those of an error's "metadata",
/// and an answer's members whose names begin with "__meta_".
enum class HookKind { Response, Meta };

/// One owner's hook on one key.
struct ResponseHookMeta {
    ResponseHook dataCallback;
    /// Runs once the batch's transaction has ended. May be unset.
    ResponseHook postDataCallback;
};

/// The hooks that one object of an answer feeds, each with its converted member.
struct HookBatch {
    struct Entry {
        const ResponseHookMeta* hook;
        std::any data;
    };

    std::vector<Entry> entries;
    /// Keeps the hooks as they were, and brings them back to the main thread to be dropped.
    std::shared_ptr<const void> hooks;
};

/// The hooks of a remote client, by key and then by owner, both in the order of first registration.
/// The main thread changes it while the network thread collects from it.
class ResponseHookRegistry {
public:
    static constexpr std::string_view META_HOOK_KEY_PREFIX = "__meta_";

    explicit ResponseHookRegistry(std::string logPrefix) : logPrefix(std::move(logPrefix)) {}

    /// Replaces the hook that its owner has on the key.
    void Add(HookKind kind, const std::string& key, ResponseHookMeta hook);
    void Remove(HookKind kind, const std::string& key, const Object& owner);
    void RemoveOwnedBy(HookKind kind, const Object& owner);
    void Clear();

    /// Converts the hooked members of `answer`, and takes them out of it if asked to. A member that
    /// does not convert is logged and its hook left out, since a store takes "nothing" for "clear".
    HookBatch Collect(const Value& answer, HookKind kind = HookKind::Response, bool removeProcessedKeys = false) const;

private:
    using Table = Dictionary<std::string, std::vector<ResponseHookMeta>>;

    struct Tables {
        Table& operator[](HookKind kind) { return kind == HookKind::Meta ? metaHooks : responseHooks; }

        Table responseHooks;
        Table metaHooks;
    };

    template <class Change>
    void Modify(Change change);

    /// Whether the answer has a member at `path`.
    bool Convert(const Value& answer, const std::string& path, const std::vector<ResponseHookMeta>& hooks,
                 HookBatch& batch) const;

    const std::string logPrefix;
    mutable std::mutex mutex;
    std::shared_ptr<Tables> tables = std::make_shared<Tables>();
    /// A batch may be reading `tables`, so a change must go to a copy.
    mutable bool isShared = false;
};

} // namespace Nuvo
