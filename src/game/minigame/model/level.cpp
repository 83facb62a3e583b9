/*
 * Turns the stored data of a level into linked objects, and draws the random values with which its
 * items spawn. The `Describe` functions name the fields to read, and `ReplaceNulls` runs after a
 * level has been read. `Initialize` must follow before the level is played, because schedules
 * refer to their items by type and have no item until then. `CreateCopy` duplicates the lists of a
 * level and links the copy in the same way.
 */
#include "game/minigame/model/level.h"

#include "runtime/fields.h"
#include "runtime/random.h"

#include <algorithm>

namespace Pellory::Streamer {
namespace {

// Each call draws anew from the shared generator, so a caller that needs the same value twice must
// keep it.
float RandomIn(GameVector2 range) {
    return Random::Shared().Range(range.x, range.y);
}

float RandomShareIn(GameVector2 percentages) {
    // A range from 25 to 75 gives a fraction between 0.25 and 0.75.
    return RandomIn(percentages) / 100;
}

} // namespace

void Item::Describe(Fields<Item>& fields) {
    fields.Add("type", &Item::type)
        .Add("size", &Item::size)
        .Add("points", &Item::points)
        .Add("pointsColor", &Item::pointsColor)
        .Alias("sprite", &Item::sprite);
}

float ScheduledItem::GetRandomSize() const {
    // The item is null before `Level::Initialize`, and also afterwards if the level has no item of
    // this type. The size is then 0.
    return item ? RandomIn(item->size) : 0;
}

float ScheduledItem::GetRandomDuration() const {
    return RandomIn(durationRange);
}

float ScheduledItem::GetRandomSpawnRate() const {
    return RandomIn(spawnRateRange);
}

float ScheduledItem::GetRandomHorizontalOffset() const {
    return RandomShareIn(horizontalOffsetRange);
}

float ScheduledItem::GetRandomStartHorizontalPosition() const {
    return RandomShareIn(horizontalStartPositionRange);
}

float ScheduledItem::GetRandomStartVerticalPosition() const {
    return RandomShareIn(verticalStartPositionRange);
}

float ScheduledItem::GetRandomTargetVertical() const {
    return RandomShareIn(verticalTargetRange);
}

void ScheduledItem::Describe(Fields<ScheduledItem>& fields) {
    using Self = ScheduledItem;
    // `item` isn't listed, because `Level::Initialize` derives it from `type`.
    fields.Add("type", &Self::type)
        .Add("horizontalLoopDuration", &Self::horizontalLoopDuration)
        .Add("horizontalOffsetRange", &Self::horizontalOffsetRange)
        .Add("horizontalStartPositionRange", &Self::horizontalStartPositionRange)
        .Add("verticalStartPositionRange", &Self::verticalStartPositionRange)
        .Add("verticalTargetType", &Self::verticalTargetType)
        .Add("verticalTargetRange", &Self::verticalTargetRange)
        .Add("delayTimeline", &Self::delayTimeline)
        .Add("startDelay", &Self::startDelay)
        .Add("durationRange", &Self::durationRange)
        .Add("spawnRateRange", &Self::spawnRateRange)
        .Add("totalItems", &Self::totalItems)
        .Add("preWarmupCount", &Self::preWarmupCount);
}

float RequiredItem::GetRandomSize() const {
    // The bonus item has its own range of sizes, so this works even if `item` is null.
    return RandomIn(bonusSize);
}

void RequiredItem::Describe(Fields<RequiredItem>& fields) {
    fields.Add("type", &RequiredItem::type)
        .Add("count", &RequiredItem::count)
        .Add("bonusItem", &RequiredItem::bonusItem)
        .Add("bonusCount", &RequiredItem::bonusCount)
        .Add("bonusPoints", &RequiredItem::bonusPoints)
        .Add("bonusSize", &RequiredItem::bonusSize);
}

void Level::Initialize() {
    for (const Ref<ScheduledItem>& scheduled : scheduledItems)
        scheduled->item = GetItem(scheduled->type);
    // The required item and its bonus item share one `Item`. The bonus item is dereferenced
    // unchecked, which is why `ReplaceNulls` has to fill in missing ones first.
    for (const Ref<RequiredItem>& required : requiredItems)
        required->item = required->bonusItem->item = GetItem(required->type);
}

Ref<Item> Level::GetItem(ItemType type) const {
    // If several items have the same type, the first one in the list wins.
    const auto item = std::ranges::find(items, type, [](const Ref<Item>& candidate) { return candidate->type; });
    return item != items.end() ? *item : nullptr;
}

Ref<Level> Level::CreateCopy() const {
    // The copy gets no hints and no story stage. It also doesn't get the ids of the items that count runs, so that its
    // own runs aren't counted.
    const Ref<Level> copy = New<Level>();
    copy->durationInSeconds = durationInSeconds;
    copy->targetPoints = targetPoints;
    // Each item is a new object, so changing the points or size of an item in the copy doesn't
    // affect the original level. The sprite is still shared, because copying an item copies just
    // the reference to it.
    for (const Ref<Item>& item : items)
        copy->items.push_back(New<Item>(*item));
    // At this point, the copied schedules still refer to the items of the original level.
    for (const Ref<ScheduledItem>& scheduled : scheduledItems)
        copy->scheduledItems.push_back(New<ScheduledItem>(*scheduled));
    for (const Ref<RequiredItem>& required : requiredItems) {
        copy->requiredItems.push_back(New<RequiredItem>(*required));
        // Copying the required item copied only the reference to its bonus item. Without this
        // line, both levels would share that schedule, and linking the copy would also change the
        // original.
        copy->requiredItems.back()->bonusItem = New<ScheduledItem>(*required->bonusItem);
    }
    // Points the copied entries to the copied items. This has to come last, when all three lists
    // are complete.
    copy->Initialize();
    return copy;
}

void Level::Describe(Fields<Level>& fields) {
    fields.Add("availableStoryQuestStage", &Level::availableStoryQuestStage)
        .Add("winStateCounterUnitId", &Level::winStateCounterUnitId)
        .Add("completeCounterUnitId", &Level::completeCounterUnitId)
        .Add("tutorial", &Level::tutorial)
        .Add("durationInSeconds", &Level::durationInSeconds)
        .Add("targetPoints", &Level::targetPoints)
        .Add("items", &Level::items)
        .Add("scheduledItems", &Level::scheduledItems)
        .Add("requiredItems", &Level::requiredItems)
        .AfterRead(&Level::ReplaceNulls);
}

/// Replaces a null tutorial and null bonus items with empty objects, because the game needs them. The JSON of a level
/// may contain such nulls.
void Level::ReplaceNulls() {
    if (!tutorial)
        tutorial = New<Tutorial>();
    for (const Ref<RequiredItem>& required : requiredItems) {
        if (!required->bonusItem)
            required->bonusItem = New<ScheduledItem>();
    }
}

} // namespace Pellory::Streamer
