/*
 * Runs the items that can be tapped during a level: spawns them when they are due, scores the taps
 * and takes the items away again. SpawnItem binds the handlers of a new item and adds it to
 * itemObjects. A tap leads through OnItemCollected to AddPoints, and both tapped and missed items
 * leave through RemoveItem. Required items also fill a slot, and a full slot starts bonus mode by
 * releasing a bonus item. The slot and the populator each keep a bonus flag, and the two are
 * switched together.
 */
#include "engine/canvas/canvas.h"
#include "engine/canvas/canvas_group.h"
#include "engine/canvas/graphic.h"
#include "engine/canvas/rect_transform.h"
#include "engine/tween/tweens.h"
#include "foundation/pools/object_pool.h"
#include "game/core/audio/audio_controller.h"
#include "game/minigame/ui/streamer/pooled_effects.h"
#include "game/minigame/ui/streamer/required_item_controller.h"
#include "game/minigame/ui/streamer/streamer_populator.h"
#include "platform/device/vibrator.h"

// What can be tapped, and what a tap does.

namespace Pellory {

using namespace Streamer;

// Relies on the spawns being sorted by time, because the loop stops at the first one that isn't
// due. With times 4.2, 4.9 and 5.3 and 5.0 seconds played, the first two are spawned and nextSpawn
// waits at the third. After a long frame, the loop catches up on everything overdue.
void StreamerPopulator::SpawnDueItems() {
    while (nextSpawn < spawns.size() && spawns[nextSpawn].time <= playedSeconds)
        SpawnItem<StreamerCollectableItem>(spawns[nextSpawn++]);
}

template <class T>
void StreamerPopulator::SpawnItem(const Spawn& spawn) {
    constexpr bool isBonus = std::is_same_v<T, StreamerCollectableBonusItem>;
    const Handle<T> item = collectableItemPool->Spawn<T>(isBonus ? "bonus" : "item");
    if (!item)
        return;
    // Without a container the item stays under its current parent. Reparenting comes before
    // SetAsFirstSibling, since the order among siblings belongs to the parent.
    if (const Handle<SceneNode> container = ContainerFor(spawn.schedule->type, isBonus))
        item->Node().SetParent(container, Keep::Local);
    // The newer ones lie beneath the older.
    item->Node().SetAsFirstSibling();
    item->OnCollected.Add({this, &StreamerPopulator::OnItemCollected});
    item->OnUnavailable.Add({this, &StreamerPopulator::OnItemUnavailable});
    item->Setup(state, spawn.schedule, contentRect);
    item->SetSize(spawn.size);
    item->Play(spawn.startOffset);
    itemObjects.push_back(item);
    state->NotifyItemSpawned(spawn.schedule->type);
}

Handle<SceneNode> StreamerPopulator::ContainerFor(ItemType type, bool isBonus) const {
    const auto layer = std::ranges::find_if(itemLayers, [&](const ItemLayer& candidate) {
        return candidate.type == type && candidate.bonusType == isBonus;
    });
    if (layer != itemLayers.end())
        return layer->container;
    return isBonus ? defaultItemLayerBonusContainer : nullptr;
}

Handle<RequiredItemController> StreamerPopulator::GetRequiredItemController(ItemType type) const {
    const auto slot =
        std::ranges::find_if(requiredItems, [&](const auto& candidate) { return candidate->IsFor(type); });
    return slot != requiredItems.end() ? *slot : nullptr;
}

void StreamerPopulator::OnItemCollected(CollectableItem& tapped) {
    auto& item = dynamic_cast<StreamerCollectableItem&>(tapped);
    const ScheduledItem& schedule = *item.Schedule();
    const Vector2 place = item.Place();
    const ItemCategoryType category = ItemTypeExtension::GetCategoryType(schedule.type);
    const Handle<RequiredItemController> slot = GetRequiredItemController(schedule.type);
    // A bonus tap earns both amounts: 10 points on the item and 50 bonus points on the slot give
    // 60.
    int points = schedule.item ? schedule.item->points : 0;
    if (slot && CollectBonus(item, *slot)) {
        points += slot->Required()->bonusPoints;
    } else {
        std::optional<Vector2> target;
        if (slot) {
            target = contentRect->Node().InverseTransformPoint(slot->Node().Position()).XY();
            slot->CollectBase();
            if (slot->HasCollectedAllRequiredItems() && !slot->BonusModeEnabled())
                StartBonus(*slot);
        }
        item.Collect({this, &StreamerPopulator::RemoveItem}, target);
    }
    AddPoints(points, place, schedule.item ? schedule.item->pointsColor : Color::White(), category);
    if (!bonusModeEnabled && category == ItemCategoryType::NEGATIVE)
        ShowFailure();
}

/// False unless the item is the bonus that the slot has released.
bool StreamerPopulator::CollectBonus(StreamerCollectableItem& item, RequiredItemController& slot) {
    // An ordinary item of the same type can be tapped during bonus mode, so both the slot's state
    // and the kind of item are checked.
    if (!slot.BonusModeEnabled() || !dynamic_cast<StreamerCollectableBonusItem*>(&item))
        return false;
    slot.CollectBonus();
    item.Collect({this, &StreamerPopulator::RemoveItem});
    if (slot.HasCollectedAllBonusItems()) {
        // Cleared before the item goes, so that RemoveItem finds bonus mode off and doesn't
        // announce its end a second time.
        slot.SetBonusModeEnabled(false);
        SetBonusModeEnabled(false);
        item.Finish({this, &StreamerPopulator::RemoveItem});
    }
    return true;
}

void StreamerPopulator::StartBonus(RequiredItemController& slot) {
    const RequiredItem& required = *slot.Required();
    SpawnItem<StreamerCollectableBonusItem>({.schedule = required.bonusItem, .size = required.GetRandomSize()});
    slot.SetBonusModeEnabled(true);
    SetBonusModeEnabled(true);
    state->ActivateBonus();
}

void StreamerPopulator::SetBonusModeEnabled(bool isEnabled) {
    // Set before the event, so that observers who ask BonusModeEnabled get the new value.
    bonusModeEnabled = isEnabled;
    OnBonusModeUpdated.InvokeLogged();
    if (isEnabled)
        AudioController::Play("stinger.minigame.bonus_mode");
}

void StreamerPopulator::AddPoints(int points, Vector2 place, Color color, ItemCategoryType category) {
    // Taps after the run has ended change nothing in the score.
    if (phase != Phase::Playing)
        return;
    if (const Handle<StreamerScoreEffect> effect = scoreSfxPool->Spawn<StreamerScoreEffect>()) {
        effect->Node().SetPosition(contentRect->Node().TransformPoint(Vector3::FromXY(place, 0)));
        effect->Play(points, color);
    }
    if (category == ItemCategoryType::SPECIAL)
        EmitWidgetEvent(StreamerWidgetEventType::SPECIAL_ITEM_COLLECTED);
    state->CollectPoints(points);
    // The exchange runs only if the level is won. The first such tap finds false, stores true and
    // invokes the event; later ones find true.
    if (state->LevelWon() && !std::exchange(hasReachedTarget, true))
        OnCollectedTargetPoints.InvokeLogged();
    UpdateTargetPoints();
    OnCollectedPoints.InvokeLogged(category);
}

void StreamerPopulator::ShowFailure() {
    Vibrator::Vibrate();
    // An earlier flash may still be running and would pull the same overlay toward another value.
    Tweens::KillAllOf(*failOverlay);
    Tweens::NewSequence()
        .Append(Tweens::Fade(*failOverlay, 1, failShowDuration))
        .Append(Tweens::Fade(*failOverlay, 0, failHideDuration));
}

// A missed item takes the same way out as a collected one, so missing the last bonus item also
// ends bonus mode.
void StreamerPopulator::OnItemUnavailable(StreamerCollectableItem& item) {
    RemoveItem(item);
}

void StreamerPopulator::RemoveItem(StreamerCollectableItem& item) {
    // Its way may end while it is fading.
    if (std::erase(itemObjects, &item) == 0)
        return;
    const bool isBonus = dynamic_cast<StreamerCollectableBonusItem*>(&item);
    const Handle<RequiredItemController> slot = GetRequiredItemController(item.Schedule()->type);
    // Searched after the erase, so the item doesn't count itself.
    const bool hasNext = std::ranges::any_of(itemObjects, [&](const auto& other) {
        return other->Schedule()->type == item.Schedule()->type &&
               dynamic_cast<StreamerCollectableBonusItem*>(other.Get());
    });
    // While a cracked one fades, the ring may release the next.
    if (isBonus && !hasNext && slot && slot->BonusModeEnabled()) {
        slot->SetBonusModeEnabled(false);
        SetBonusModeEnabled(false);
    }
    item.Reset();
    item.Despawn();
}

void StreamerPopulator::SpawnTapSfx(Vector2 screenPoint) {
    // No effect is taken from the pool if the point can't be mapped onto contentRect.
    const std::optional<Vector2> place =
        contentRect->ScreenPointToLocal(screenPoint, gameplayUiCanvasGroup->GetCanvas()->EventCamera());
    const Handle<StreamerTapEffect> effect = place ? tapSfxPool->Spawn<StreamerTapEffect>() : nullptr;
    if (!effect)
        return;
    effect->Node().SetPosition(contentRect->Node().TransformPoint(Vector3::FromXY(*place, 0)));
    effect->Play();
}

} // namespace Pellory
