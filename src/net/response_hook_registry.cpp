#include "net/response_hook_registry.h"

#include "foundation/logging/logging.h"

#include <algorithm>

namespace Nuvo {
namespace {

void RemoveHooksOf(const Object& owner, std::vector<ResponseHookMeta>& hooks) {
    std::erase_if(hooks, [&](const ResponseHookMeta& hook) { return hook.dataCallback.IsOwnedBy(owner); });
}

void RemoveMember(const Value& answer, std::string_view path) {
    const size_t dot = path.rfind('.');
    if (dot == std::string_view::npos)
        answer.AsDictionary().Remove(path);
    else
        Json::Select(answer, path.substr(0, dot))->AsDictionary().Remove(path.substr(dot + 1));
}

} // namespace

template <class Change>
void ResponseHookRegistry::Modify(Change change) {
    const std::lock_guard lock(mutex);
    // A `HookBatch` may still use the hooks in the old tables, so these must not change.
    if (isShared) {
        tables = std::make_shared<Tables>(*tables);
        isShared = false;
    }
    change(*tables);
}

void ResponseHookRegistry::Add(HookKind kind, const std::string& key, ResponseHookMeta hook) {
    if (hook.postDataCallback && hook.postDataCallback.DataType() != hook.dataCallback.DataType())
        throw ArgumentError("The two callbacks of the hook on " + key + " take different types");
    const Ref<Object> owner = hook.dataCallback.Owner();
    const auto hasSameOwner = [&ownerObject = *owner](const ResponseHookMeta& each) {
        return each.dataCallback.IsOwnedBy(ownerObject);
    };
    // If the owner already has a hook for this key, the new one replaces it.
    Modify([&](Tables& changed) {
        std::vector<ResponseHookMeta>& hooks = changed[kind][key];
        if (const auto earlier = std::ranges::find_if(hooks, hasSameOwner); earlier != hooks.end())
            *earlier = std::move(hook);
        else
            hooks.push_back(std::move(hook));
    });
}

void ResponseHookRegistry::Remove(HookKind kind, const std::string& key, const Object& owner) {
    Modify([&](Tables& changed) {
        if (std::vector<ResponseHookMeta>* hooks = changed[kind].Find(key))
            RemoveHooksOf(owner, *hooks);
    });
}

void ResponseHookRegistry::RemoveOwnedBy(HookKind kind, const Object& owner) {
    Modify([&](Tables& changed) {
        for (auto& [key, hooks] : changed[kind])
            RemoveHooksOf(owner, hooks);
    });
}

void ResponseHookRegistry::Clear() {
    // After the swap, this holds the old tables. They are destroyed after the mutex was unlocked.
    auto swappedTables = std::make_shared<Tables>();
    const std::lock_guard lock(mutex);
    tables.swap(swappedTables);
}

// With `HookKind::Response`, also reads metadata that is among the members of the answer itself, with a prefix.
HookBatch ResponseHookRegistry::ReadMembersForHooks(const Value& answer, HookKind kind,
                                                    bool removeProcessedKeys) const {
    std::unique_lock lock(mutex);
    // From now on, `batch` needs the tables as they are. `isShared` makes `Modify` change a copy of them.
    isShared = true;
    const Tables& hooks = *tables;
    HookBatch batch{.hooks = tables};
    lock.unlock();

    for (const auto& [key, keyHooks] : kind == HookKind::Meta ? hooks.metaHooks : hooks.responseHooks) {
        // With `removeProcessedKeys`, the callback of the call doesn't receive these members.
        // `answer` is const, but the dictionary to which it refers can change.
        if (ReadMemberForHooks(answer, key, keyHooks, batch) && removeProcessedKeys)
            RemoveMember(answer, key);
    }
    if (kind == HookKind::Response) {
        for (const auto& [key, keyHooks] : hooks.metaHooks)
            ReadMemberForHooks(answer, std::string(META_HOOK_KEY_PREFIX) + key, keyHooks, batch);
    }
    return batch;
}

bool ResponseHookRegistry::ReadMemberForHooks(const Value& answer, const std::string& path,
                                              const std::vector<ResponseHookMeta>& hooks, HookBatch& batch) const {
    const Value* member = Json::Select(answer, path);
    if (!member)
        return false;
    for (const ResponseHookMeta& hook : hooks) {
        try {
            batch.entries.push_back({&hook, hook.dataCallback.GetData(*member, path)});
        } catch (const std::exception& error) {
            Logging::LogException(error, "{0}: Error converting data for {1}\n{2}\n{3}", logPrefix,
                                  TypeName(hook.dataCallback.DataType()), error, StackTraceOf(error));
        }
    }
    return true;
}

} // namespace Nuvo
