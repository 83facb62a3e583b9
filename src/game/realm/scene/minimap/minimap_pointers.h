#pragma once

#include "foundation/pools/base_object_pool.h"
#include "game/realm/scene/minimap/minimap_pointer.h"

namespace Pellory {

/// The pointers of one kind, by what they stand for.
template <class K>
class MinimapPointers {
public:
    using Pointers = Dictionary<K, Handle<MinimapPointer>>;

    /// Gives back those whose key `isWanted` denies.
    template <class Predicate>
    void Keep(Predicate isWanted) {
        pointers.RemoveWhere([&](const K& key, const Handle<MinimapPointer>& pointer) {
            if (isWanted(key))
                return false;
            if (pointer)
                pointer->Despawn();
            return true;
        });
    }
    void Clear() {
        Keep([](const K&) { return false; });
    }

    /// Null only when the pool has no more. `onNew` readies a pointer that was not there before.
    template <class Setup>
    Handle<MinimapPointer> GetOrSpawn(const K& key, BaseObjectPool& pool, Setup onNew) {
        Handle<MinimapPointer> pointer = pointers.Get(key);
        if (pointer)
            return pointer;
        pointer = pool.Spawn<MinimapPointer>();
        if (pointer) {
            pointers.Set(key, pointer);
            onNew(*pointer);
        }
        return pointer;
    }

    auto begin() const { return pointers.begin(); }
    auto end() const { return pointers.end(); }

private:
    Pointers pointers;
};

} // namespace Pellory
