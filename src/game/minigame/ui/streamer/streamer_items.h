#pragma once

#include "engine/frame/routine.h"
#include "game/minigame/model/spawn_plan.h"
#include "game/minigame/ui/streamer/collectable_item.h"

namespace Nuvo {
class ObjectPool;
}

namespace Pellory {

class RequiredItemController;

/// The items that the player can tap in a run, and the counters for the required items.
class StreamerItems : public Object {
public:
    /// Prepares a run: plans which scheduled items will cross `playArea`, and sets up the counters for the required
    /// items.
    void Prepare(const Ref<Streamer::Level>& level, const Ref<Streamer::GameState>& run,
                 const Handle<RectTransform>& playArea);
    /// Plays the animation in which the counters for the required items appear one after the other.
    Routine RequiredItemsScaleAnimation();
    /// Spawns all items that are due by now. `playedSeconds` doesn't include pauses.
    void SpawnDueItems(double playedSeconds);
    /// Removes all remaining items when the run is over.
    void Finish();

    static void Describe(Fields<StreamerItems>& fields);

    /// Invoked when the player taps an item. Passes the points, the position in the play area, the colour of the
    /// points, and the item's category.
    Event<int, Vector2, Color, Streamer::ItemCategoryType> OnTapped;
    /// Passes true when a bonus item appears, and false when it has burst or left the play area. A bonus item appears
    /// when the player has tapped enough items of a required type.
    Event<bool> OnBonusMode;

private:
    /// The parent node for the items of one type. If `bonusType` is set, it contains the bonus items of this type
    /// instead.
    struct ItemLayer {
        static void Describe(Fields<ItemLayer>& fields);

        Streamer::ItemType type = Streamer::ItemType();
        bool bonusType = false;
        Handle<SceneNode> container;
    };

    template <class T>
    void SpawnItem(const Streamer::Spawn& spawn);
    Handle<SceneNode> ContainerFor(Streamer::ItemType type, bool isBonus) const;
    void OnItemTapped(CollectableItem& tapped);
    void OnItemUnavailable(StreamerCollectableItem& item);
    void RemoveItem(StreamerCollectableItem& item);
    Handle<RequiredItemController> GetRequiredItemController(Streamer::ItemType type) const;
    bool TryCollectBonus(StreamerCollectableItem& item, RequiredItemController& counter);
    void StartBonus(RequiredItemController& counter);

    Handle<ObjectPool> collectableItemPool;
    std::vector<ItemLayer> itemLayers;
    Handle<SceneNode> defaultItemLayerBonusContainer;
    std::vector<Handle<RequiredItemController>> requiredItemCounters;
    float requiredItemScaleDuration = 0.6f;
    float requiredItemIntervalDuration = 0.5f;
    float requiredItemsShowDelay = 0.2f;

    Ref<Streamer::GameState> state;
    Handle<RectTransform> contentRect;
    std::vector<Streamer::Spawn> spawns;
    size_t nextSpawn = 0;
    std::vector<Handle<StreamerCollectableItem>> itemObjects;
};

} // namespace Pellory
