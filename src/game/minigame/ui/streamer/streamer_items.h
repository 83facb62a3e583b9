#pragma once

#include "engine/frame/routine.h"
#include "game/minigame/model/spawn_plan.h"
#include "game/minigame/ui/streamer/collectable_item.h"

namespace Nuvo {
class ObjectPool;
}

namespace Pellory {

class RequiredItemController;

/// What can be tapped in a run, and the rings that it fills.
class StreamerItems : public Object {
public:
    /// Shows the rings of the level. The items will cross `playArea`.
    void Prepare(const Ref<Streamer::Level>& level, const Ref<Streamer::GameState>& run,
                 const Handle<RectTransform>& playArea);
    /// The rings appear one after the other.
    Routine RequiredItemsScaleAnimation();
    /// Up to now, in seconds of play.
    void SpawnDueItems(double playedSeconds);
    /// The run is over, and takes what is left along.
    void Finish();

    static void Describe(Fields<StreamerItems>& fields);

    /// A tap that counts: its points, its place in the play area, and their colour.
    Event<int, Vector2, Color, Streamer::ItemCategoryType> OnTapped;
    /// Whether a full ring has released its bonus.
    Event<bool> OnBonusMode;

private:
    /// Where one kind belongs.
    struct ItemLayer {
        static void Describe(Fields<ItemLayer>& fields);

        Streamer::ItemType type = Streamer::ItemType();
        bool bonusType = false;
        Handle<SceneNode> container;
    };

    template <class T>
    void SpawnItem(const Streamer::Spawn& spawn);
    Handle<SceneNode> ContainerFor(Streamer::ItemType type, bool isBonus) const;
    void OnItemCollected(CollectableItem& tapped);
    void OnItemUnavailable(StreamerCollectableItem& item);
    void RemoveItem(StreamerCollectableItem& item);
    Handle<RequiredItemController> GetRequiredItemController(Streamer::ItemType type) const;
    bool CollectBonus(StreamerCollectableItem& item, RequiredItemController& slot);
    void StartBonus(RequiredItemController& slot);

    Handle<ObjectPool> collectableItemPool;
    std::vector<ItemLayer> itemLayers;
    Handle<SceneNode> defaultItemLayerBonusContainer;
    std::vector<Handle<RequiredItemController>> requiredItems;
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
