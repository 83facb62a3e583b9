/*
 * Requests map groups by grid cell, and keeps each one that arrives until it is released. An index
 * first enters `pendingMapGroups`, and moves to `mapGroups` when its group has loaded and covers
 * the requested cell. Late answers are checked against the pending set, so `ReleaseAll` also
 * cancels what is still on its way.
 */
#include "game/realm/scene/map_group_layer_state.h"

#include "foundation/logging/logging.h"
#include "game/realm/scene/map/map_group_wrapper.h"
#include "game/realm/scene/map/map_root.h"
#include "ui/assets/operation_handle_container.h"

namespace Pellory {

void MapGroupLayerState::LoadMapGroup(const MapRoot& mapRoot, int gridX, int gridY, const Callback<>& onLoaded,
                                      const Ref<OperationHandleContainer>& awaitedLoads) {
    const int index = mapRoot.GetMapGroupIndexFromGridCoords(gridX, gridY);
    const bool isLoaded = mapGroups.Contains(index);
    const bool isOffMap = !mapRoot.InMapGroups(gridX, gridY);
    if (isLoaded || isOffMap)
        return;
    const bool isAlreadyLoading = !pendingMapGroups.Add(index);
    if (isAlreadyLoading)
        return;
    const int size = mapRoot.GetMapProperties().gridSize;
    // The cell in tiles. With a grid size of 10, the cell (2, 3) covers 20 to 30 in x and 30 to 40
    // in y.
    const RealmRange cell{gridX * size, (gridX + 1) * size, gridY * size, (gridY + 1) * size};
    // Captures copies of `onLoaded`, `index` and `cell`, because the answer can come after this
    // method has returned.
    const auto onGroupLoaded = [=, this](const Ref<MapGroupWrapper>& group) {
        // Leaves the map group pending if its file can't be read, so that the next move of the camera doesn't request
        // it again.
        if (!group)
            return;
        // Drops the map group if `ReleaseAll` was called while it was loading.
        if (!pendingMapGroups.Contains(index))
            return group->Release();
        // A misplaced group stays pending like an unreadable one, and `onLoaded` doesn't run for
        // it.
        const bool overlapsCell = group->GetRealmRange().ExclusiveIntersects(cell);
        if (!overlapsCell) {
            Logging::LogError("The map group {0} is not where it should be.", index);
            return group->Release();
        }
        pendingMapGroups.Remove(index);
        mapGroups.Set(index, group);
        onLoaded.InvokeIfSet();
    };
    const Ref<AssetOperation> operation = mapRoot.GetMapGroup(gridX, gridY, layer, {this, onGroupLoaded});
    if (awaitedLoads && operation)
        awaitedLoads->Add(operation);
}

void MapGroupLayerState::ReleaseOutside(const RealmRange& range) {
    // Iterates over a copy, because the loop removes entries from `mapGroups`.
    for (const auto& [index, group] : Dictionary(mapGroups)) {
        if (!group->GetRealmRange().Intersects(range)) {
            group->Release();
            mapGroups.Remove(index);
        }
    }
}

void MapGroupLayerState::ReleaseAll() {
    pendingMapGroups.Clear();
    for (const auto& [index, group] : std::exchange(mapGroups, {}))
        group->Release();
}

} // namespace Pellory
