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

/// The hooks to run for one answer, or for a part of it. With each hook comes its member of the answer, already
/// converted from JSON to the type that the hook takes.
struct HookBatch {
    struct Entry {
        const ResponseHookMeta* hook;
        std::any data;
    };

    std::vector<Entry> entries;
    /// Keeps the hooks in `entries` in memory, even if they are removed from the registry before this batch has run.
    std::shared_ptr<const void> hooks;
};

/// The hooks of a remote client. They run in the order in which their keys were first added. The main thread may change
/// the hooks while the network thread reads them.
class ResponseHookRegistry {
public:
    static constexpr std::string_view META_HOOK_KEY_PREFIX = "__meta_";

    explicit ResponseHookRegistry(std::string logPrefix) : logPrefix(std::move(logPrefix)) {}

    /// Adds a hook, or replaces the one that its owner already has for this key.
    void Add(HookKind kind, const std::string& key, ResponseHookMeta hook);
    void Remove(HookKind kind, const std::string& key, const Object& owner);
    void RemoveOwnedBy(HookKind kind, const Object& owner);
    void Clear();

    /// Converts each member of `answer` that has hooks to the types that these hooks receive. If `removeProcessedKeys`
    /// is set, also removes these members from `answer`, except metadata with the prefix "__meta_". Rows that can't be
    /// converted are left out; see `LenientReadContext`. If a member still can't be converted, its hook doesn't run, so
    /// that the hook's owner keeps its previous data.
    HookBatch ReadMembersForHooks(const Value& answer, HookKind kind = HookKind::Response,
                                  bool removeProcessedKeys = false) const;

private:
    using Table = Dictionary<std::string, std::vector<ResponseHookMeta>>;

    struct Tables {
        Table& operator[](HookKind kind) { return kind == HookKind::Meta ? metaHooks : responseHooks; }

        Table responseHooks;
        Table metaHooks;
    };

    template <class Change>
    void Modify(Change change);

    /// Converts the member at `path` to the type of each of the hooks, and adds the results to `batch`. Returns false
    /// if the answer has no such member.
    bool ReadMemberForHooks(const Value& answer, const std::string& path, const std::vector<ResponseHookMeta>& hooks,
                            HookBatch& batch) const;

    const std::string logPrefix;
    mutable std::mutex mutex;
    std::shared_ptr<Tables> tables = std::make_shared<Tables>();
    /// Whether a `HookBatch` may still use the hooks in `tables`. If so, `Modify` changes a copy of `tables`.
    mutable bool isShared = false;
};

} // namespace Nuvo
