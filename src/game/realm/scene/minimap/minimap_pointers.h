#pragma once

#include "foundation/pools/base_object_pool.h"
#include "game/realm/scene/minimap/minimap_pointer.h"

namespace Pellory {

/// All markers of one kind on the minimap. The keys are the ids of the objects that the markers stand for.
template <class K>
class MinimapPointers {
public:
    using Pointers = Dictionary<K, Handle<MinimapPointer>>;

    /// Despawns the markers whose key `isWanted` rejects.
    template <class Predicate>
    void KeepOnly(Predicate isWanted) {
        pointers.RemoveWhere([&](const K& key, const Handle<MinimapPointer>& pointer) {
            if (isWanted(key))
                return false;
            if (pointer)
                pointer->Despawn();
            return true;
        });
    }
    void Clear() {
        KeepOnly([](const K&) { return false; });
    }

    /// Returns the marker with this key, or spawns a new one and passes it to `setUp`. Returns null if the pool can't
    /// provide one.
    template <class SetUp>
    Handle<MinimapPointer> GetOrSpawn(const K& key, BaseObjectPool& pool, SetUp setUp) {
        Handle<MinimapPointer> pointer = pointers.Get(key);
        if (pointer)
            return pointer;
        pointer = pool.Spawn<MinimapPointer>();
        if (pointer) {
            pointers.Set(key, pointer);
            setUp(*pointer);
        }
        return pointer;
    }

    auto begin() const { return pointers.begin(); }
    auto end() const { return pointers.end(); }

private:
    Pointers pointers;
};

} // namespace Pellory
