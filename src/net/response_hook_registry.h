#pragma once

#include "net/response_hook.h"

#include <mutex>

namespace Nuvo {

/// Response hooks receive members of an answer. Meta hooks receive members of the "metadata" in an error answer, and
/// those members of any answer whose names begin with "__meta_".
enum class HookKind { Response, Meta };

/// The hook of one owner for one key.
struct ResponseHookMeta {
    ResponseHook dataCallback;
    /// Runs after the transaction in which the data callbacks run. May be unset.
    ResponseHook postDataCallback;
};

/// The hooks to run for one answer, or for a part of it, each with its converted member.
struct HookBatch {
    struct Entry {
        const ResponseHookMeta* hook;
        std::any data;
    };

    std::vector<Entry> entries;
    /// Owns the hooks to which `entries` points. A batch is destroyed on the main thread, so the hooks are destroyed
    /// there too.
    std::shared_ptr<const void> hooks;
};

/// The hooks of a remote client. They run in the order in which their keys were first added. Hooks for the same key run
/// in the order in which they were added. The main thread may change the hooks while the network thread reads them.
class ResponseHookRegistry {
public:
    static constexpr std::string_view META_HOOK_KEY_PREFIX = "__meta_";

    explicit ResponseHookRegistry(std::string logPrefix) : logPrefix(std::move(logPrefix)) {}

    /// Adds a hook, or replaces the one that its owner already has for this key.
    void Add(HookKind kind, const std::string& key, ResponseHookMeta hook);
    void Remove(HookKind kind, const std::string& key, const Object& owner);
    void RemoveOwnedBy(HookKind kind, const Object& owner);
    void Clear();

    /// Converts the members of `answer` that have hooks, and removes them from it if `removeProcessedKeys` is set. If a
    /// member can't be converted, the error is logged and the hook doesn't run. It doesn't run with an empty value
    /// either, because a store would then clear its data.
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

    /// Converts the member at `path` for each of the hooks, and adds the results to `batch`. Returns false if the
    /// answer has no such member.
    bool Convert(const Value& answer, const std::string& path, const std::vector<ResponseHookMeta>& hooks,
                 HookBatch& batch) const;

    const std::string logPrefix;
    mutable std::mutex mutex;
    std::shared_ptr<Tables> tables = std::make_shared<Tables>();
    /// Whether a batch may still use `tables`. If so, the next change is made to a copy.
    mutable bool isShared = false;
};

} // namespace Nuvo
