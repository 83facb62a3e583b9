#pragma once

#include "engine/math/color.h"
#include "engine/math/vector.h"
#include "engine/render/sprite.h"
#include "game/minigame/model/tutorial.h"

namespace Pellory::Streamer {

/// From `x` to `y`, both included; whatever wants a value draws one each time.
using GameVector2 = Vector2;
using GameColor = Color;

/// One kind of thing to tap.
struct Item : Object {
    static void Describe(Fields<Item>& fields);

    ItemType type = ItemType();
    /// That of the settings' default item; not a part of a level's text.
    Ref<Sprite> sprite;
    /// Of its side. Items are square.
    GameVector2 size;
    int points = 0;
    GameColor pointsColor;
};

/// Whether a schedule's end is measured from the bottom of the play area, or from the item's start.
NAMED_ENUM(VerticalTargetType, POSITION, DISTANCE);

/// How one kind spawns and moves. Places are percentages of the play area.
struct ScheduledItem : Object {
    using TargetType = VerticalTargetType;

    float GetRandomSize() const;
    float GetRandomDuration() const;
    float GetRandomSpawnRate() const;
    // From 0 to 1.
    float GetRandomHorizontalOffset() const;
    float GetRandomStartHorizontalPosition() const;
    float GetRandomStartVerticalPosition() const;
    float GetRandomTargetVertical() const;

    static void Describe(Fields<ScheduledItem>& fields);

    ItemType type = ItemType();
    float horizontalLoopDuration = 0;
    GameVector2 horizontalOffsetRange;
    GameVector2 horizontalStartPositionRange{0, 1};
    GameVector2 verticalStartPositionRange;
    TargetType verticalTargetType = TargetType::POSITION;
    GameVector2 verticalTargetRange{1, 1};
    /// The seconds at which waves begin, as in "2, 5.5"; without a number there is one at `startDelay`.
    std::optional<std::string> delayTimeline;
    float startDelay = 0;
    GameVector2 durationRange;
    GameVector2 spawnRateRange;
    /// Of each wave; 0 goes on until the run ends.
    int totalItems = 0;
    int preWarmupCount = 0;
    /// The level's, of this type.
    Ref<Item> item;
};

/// A kind that fills a ring, and then releases a bonus.
struct RequiredItem : Object {
    float GetRandomSize() const;

    static void Describe(Fields<RequiredItem>& fields);

    ItemType type = ItemType();
    int count = 0;
    Ref<ScheduledItem> bonusItem = New<ScheduledItem>();
    /// Taps that crack the bonus.
    int bonusCount = 0;
    int bonusPoints = 0;
    GameVector2 bonusSize;
    Ref<Item> item;
};

struct Level : Object {
    /// Links the schedules and required items to the items.
    void Initialize();
    Ref<Item> GetItem(ItemType type) const;
    /// What is played, without the hints, the story stage and the counters.
    Ref<Level> CreateCopy() const;

    static void Describe(Fields<Level>& fields);

    /// Offers the level while the player has it, and pays its rewards.
    int availableStoryQuestStage = 0;
    // Items of which the player gets one for a won run, and for any run. 0 is none.
    int winStateCounterUnitId = 0;
    int completeCounterUnitId = 0;
    Ref<Tutorial> tutorial = New<Tutorial>();
    float durationInSeconds = 0;
    int targetPoints = 0;
    std::vector<Ref<Item>> items;
    std::vector<Ref<ScheduledItem>> scheduledItems;
    std::vector<Ref<RequiredItem>> requiredItems;

private:
    void ReplaceNothings();
};

} // namespace Pellory::Streamer
