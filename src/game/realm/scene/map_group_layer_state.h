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

/// Loads one layer of the map groups that the camera sees, and releases them later. `MapProperties` explains what a map
/// group is.
class MapGroupLayerState final : public Object {
public:
    explicit MapGroupLayerState(Layer layer) : layer(layer) {}

    /// Returns null if the map group isn't loaded.
    Ref<MapGroupWrapper> GetMapGroup(int mapGroupIndex) const { return mapGroups.Get(mapGroupIndex); }
    /// Each file of the map contains a map group, which is a rectangle of grid cells. Loads the file that contains this
    /// cell, unless it is already loaded or loading. If the file can't be read, it is requested again only after
    /// `ReleaseAll`.
    void LoadMapGroup(const MapRoot& mapRoot, int gridX, int gridY, const Callback<>& onLoaded,
                      const Ref<OperationHandleContainer>& awaitedLoads);
    void ReleaseOutside(const RealmRange& range);
    void ReleaseAll();

private:
    Layer layer;
    HashSet<int> pendingMapGroups;
    Dictionary<int, Ref<MapGroupWrapper>> mapGroups;
};

} // namespace Pellory
