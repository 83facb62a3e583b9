#pragma once

#include "game/realm/scene/map/map_properties.h"
#include "runtime/callback.h"
#include "runtime/dictionary.h"
#include "runtime/hash_set.h"

namespace Nuvo {
class OperationHandleContainer;
}

namespace Pellory {

class MapGroupWrapper;
class MapRoot;
struct RealmRange;

/// The loaded map groups of one layer, which it owns.
class MapGroupLayerState final : public Object {
public:
    explicit MapGroupLayerState(Layer layer) : layer(layer) {}

    /// Null unless it is loaded.
    Ref<MapGroupWrapper> GetMapGroup(int mapGroupIndex) const { return mapGroups.Get(mapGroupIndex); }
    /// Loads the one of a grid cell, unless it is there or on its way. One that cannot be read is
    /// tried again only after `ReleaseAll`.
    void LoadMapGroup(const MapRoot& mapRoot, int gridX, int gridY, const Callback<>& onLoaded,
                      const Ref<OperationHandleContainer>& operations);
    void ReleaseOutside(const RealmRange& range);
    void ReleaseAll();

private:
    Layer layer;
    HashSet<int> pendingMapGroups;
    Dictionary<int, Ref<MapGroupWrapper>> mapGroups;
};

} // namespace Pellory
