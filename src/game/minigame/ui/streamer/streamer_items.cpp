#include "game/minigame/ui/streamer/streamer_items.h"

#include "engine/canvas/rect_transform.h"
#include "engine/tween/tweens.h"
#include "foundation/pools/object_pool.h"
#include "game/minigame/ui/streamer/required_item_controller.h"
#include "runtime/fields.h"

#include <algorithm>

namespace Pellory {

using namespace Streamer;

void StreamerItems::ItemLayer::Describe(Fields<ItemLayer>& fields) {
    fields.Add("type", &ItemLayer::type).Add("bonus", &ItemLayer::bonusType).Add("container", &ItemLayer::container);
}

void StreamerItems::Describe(Fields<StreamerItems>& fields) {
    using Self = StreamerItems;
    fields.Add("pool", &Self::collectableItemPool)
        .Add("layers", &Self::itemLayers)
        .Add("bonusContainer", &Self::defaultItemLayerBonusContainer)
        .Add("required", &Self::requiredItemCounters);
}

void StreamerItems::Prepare(const Ref<Level>& level, const Ref<GameState>& run, const Handle<RectTransform>& playArea) {
    state = run;
    contentRect = playArea;
    spawns = SpawnPlan::Of(*level);
    nextSpawn = 0;
    const std::vector<Ref<RequiredItem>>& required = level->requiredItems;
    for (const Handle<RequiredItemController>& counter : requiredItemCounters)
        counter->Disable();
    // A single item uses the last counter. Hidden counters take no space, so this makes no visible difference.
    if (required.size() == 1)
        return requiredItemCounters.back()->Setup(required.front());
    for (size_t i = 0; i < std::min(required.size(), requiredItemCounters.size()); ++i)
        requiredItemCounters[i]->Setup(required[i]);
}

Routine StreamerItems::RequiredItemsScaleAnimation() {
    std::vector<Handle<SceneNode>> visibleCounters;
    for (const Handle<RequiredItemController>& counter : requiredItemCounters) {
        counter->Node().SetLocalScale({});
        if (counter->Node().IsActiveSelf())
            visibleCounters.push_back(&counter->Node());
    }
    co_await Seconds(requiredItemsShowDelay);
    for (const Handle<SceneNode>& counter : visibleCounters) {
        Tweens::Scale(*counter, 1, requiredItemScaleDuration).WithEase(Ease::OutBack);
        co_await Seconds(requiredItemIntervalDuration);
    }
}

void StreamerItems::SpawnDueItems(double playedSeconds) {
    while (nextSpawn < spawns.size() && spawns[nextSpawn].time <= playedSeconds)
        SpawnItem<StreamerCollectableItem>(spawns[nextSpawn++]);
}

template <class T>
void StreamerItems::SpawnItem(const Spawn& spawn) {
    constexpr bool isBonus = std::is_same_v<T, StreamerCollectableBonusItem>;
    const Handle<T> item = collectableItemPool->Spawn<T>(isBonus ? "bonus" : "item");
    if (!item)
        return;
    if (const Handle<SceneNode> container = ContainerFor(spawn.schedule->type, isBonus))
        item->Node().SetParent(container, Keep::Local);
    // Newer items are drawn behind older ones.
    item->Node().SetAsFirstSibling();
    item->OnCollected.Add({this, &StreamerItems::OnItemTapped});
    // An item becomes unavailable when it reaches the end of its path.
    item->OnUnavailable.Add({this, &StreamerItems::OnItemUnavailable});
    item->Setup(state, spawn.schedule, contentRect);
    item->SetSize(spawn.size);
    item->Play(spawn.waitSeconds);
    itemObjects.push_back(item);
    state->NotifyItemSpawned(spawn.schedule->type);
}

Handle<SceneNode> StreamerItems::ContainerFor(ItemType type, bool isBonus) const {
    const auto layer = std::ranges::find_if(itemLayers, [&](const ItemLayer& candidate) {
        const bool isForBonusItems = candidate.bonusType;
        return candidate.type == type && isForBonusItems == isBonus;
    });
    if (layer != itemLayers.end())
        return layer->container;
    // Null means that the item stays in the node of the pool.
    return isBonus ? defaultItemLayerBonusContainer : nullptr;
}

Handle<RequiredItemController> StreamerItems::GetRequiredItemController(ItemType type) const {
    const auto counter =
        std::ranges::find_if(requiredItemCounters, [&](const auto& candidate) { return candidate->IsFor(type); });
    return counter != requiredItemCounters.end() ? *counter : nullptr;
}

void StreamerItems::OnItemTapped(CollectableItem& tapped) {
    auto& item = dynamic_cast<StreamerCollectableItem&>(tapped);
    const ScheduledItem& schedule = *item.Schedule();
    const Vector2 position = item.PositionInPlayArea();
    const ItemCategoryType category = ItemTypeExtension::GetCategoryType(schedule.type);
    const Handle<RequiredItemController> counter = GetRequiredItemController(schedule.type);
    int points = schedule.item ? schedule.item->points : 0;
    const bool isBonusTap = counter && TryCollectBonus(item, *counter);
    if (isBonusTap) {
        points += counter->Required()->bonusPoints;
    } else {
        // A required item flies to its counter. `CollectBase` counts it towards the number that releases a bonus item.
        std::optional<Vector2> target;
        if (counter) {
            target = contentRect->Node().InverseTransformPoint(counter->Node().Position()).XY();
            counter->CollectBase();
            if (counter->HasCollectedAllRequiredItems() && !counter->BonusModeEnabled())
                StartBonus(*counter);
        }
        item.Collect({this, &StreamerItems::RemoveItem}, target);
    }
    OnTapped.InvokeAndLogErrors(points, position, schedule.item ? schedule.item->pointsColor : Color::White(),
                                category);
}

/// If `item` is a bonus item, handles the player's tap on it and returns true. Returns false for other items, and
/// outside the bonus mode. `counter` is the one for the item's type.
bool StreamerItems::TryCollectBonus(StreamerCollectableItem& item, RequiredItemController& counter) {
    if (!counter.BonusModeEnabled() || !dynamic_cast<StreamerCollectableBonusItem*>(&item))
        return false;
    // Each tap on the bonus item counts as a collected bonus item.
    counter.CollectBonus();
    // Each tap adds a crack to the bonus item. The last crack already calls `Finish`, but the bonus mode can end before
    // it. Calling `Finish` twice does no harm.
    item.Collect({this, &StreamerItems::RemoveItem});
    if (counter.HasCollectedAllBonusItems()) {
        counter.SetBonusModeEnabled(false);
        OnBonusMode.InvokeAndLogErrors(/*isEnabled=*/false);
        item.Finish({this, &StreamerItems::RemoveItem});
    }
    return true;
}

void StreamerItems::StartBonus(RequiredItemController& counter) {
    const RequiredItem& required = *counter.Required();
    SpawnItem<StreamerCollectableBonusItem>({.schedule = required.bonusItem, .size = required.GetRandomSize()});
    counter.SetBonusModeEnabled(true);
    OnBonusMode.InvokeAndLogErrors(/*isEnabled=*/true);
    state->ActivateBonus();
}

void StreamerItems::OnItemUnavailable(StreamerCollectableItem& item) {
    RemoveItem(item);
}

void StreamerItems::RemoveItem(StreamerCollectableItem& item) {
    // Does nothing if the item has already been removed.
    if (std::erase(itemObjects, &item) == 0)
        return;
    const bool isBonusItem = dynamic_cast<StreamerCollectableBonusItem*>(&item);
    const Handle<RequiredItemController> counter = GetRequiredItemController(item.Schedule()->type);
    const bool hasOtherBonusItem = std::ranges::any_of(itemObjects, [&](const auto& other) {
        return other->Schedule()->type == item.Schedule()->type &&
               dynamic_cast<StreamerCollectableBonusItem*>(other.Get());
    });
    // Ends the bonus mode when the bonus item disappears. If another bonus item of the same type has already appeared,
    // the bonus mode goes on.
    if (isBonusItem && !hasOtherBonusItem && counter && counter->BonusModeEnabled()) {
        counter->SetBonusModeEnabled(false);
        OnBonusMode.InvokeAndLogErrors(/*isEnabled=*/false);
    }
    item.Reset();
    item.Despawn();
}

void StreamerItems::Finish() {
    for (const Handle<StreamerCollectableItem>& item : std::vector(itemObjects))
        item->Finish({this, &StreamerItems::RemoveItem});
}

} // namespace Pellory
