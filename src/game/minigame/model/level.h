#pragma once

#include "engine/math/color.h"
#include "engine/math/vector.h"
#include "engine/render/sprite.h"
#include "game/minigame/model/tutorial.h"

namespace Pellory::Streamer {

/// A range of numbers, from `x` to `y`. The game draws a random number from it whenever it needs a value.
using GameVector2 = Vector2;
using GameColor = Color;

/// One kind of item that the player can tap, such as an emoji.
struct Item : Object {
    static void Describe(Fields<Item>& fields);

    ItemType type = ItemType();
    /// The picture of the item. It isn't in the level's JSON, but is copied from the default item of the same type.
    Ref<Sprite> sprite;
    /// The range for the length of the item's sides. Items are square.
    GameVector2 size;
    int points = 0;
    GameColor pointsColor;
};

/// Whether `verticalTargetRange` is measured from the bottom of the play area, or from the item's start.
NAMED_ENUM(VerticalTargetType, POSITION, DISTANCE);

/// Describes when items of one type spawn and how they move. Positions are percentages of the play area.
struct ScheduledItem : Object {
    using TargetType = VerticalTargetType;

    float GetRandomSize() const;
    float GetRandomDuration() const;
    float GetRandomSpawnRate() const;
    // The next four functions draw a random percentage from a range, and return it as a fraction, so 50 % becomes 0.5.
    float GetRandomHorizontalOffset() const;
    float GetRandomStartHorizontalPosition() const;
    float GetRandomStartVerticalPosition() const;
    float GetRandomTargetVertical() const;

    static void Describe(Fields<ScheduledItem>& fields);

    ItemType type = ItemType();
    /// The seconds after which the item's horizontal movement repeats.
    float horizontalLoopDuration = 0;
    GameVector2 horizontalOffsetRange;
    GameVector2 horizontalStartPositionRange{0, 1};
    GameVector2 verticalStartPositionRange;
    TargetType verticalTargetType = TargetType::POSITION;
    GameVector2 verticalTargetRange{1, 1};
    /// The seconds at which waves of items begin, such as "2, 5.5". If this contains no number, there is one wave, at
    /// `startDelay`.
    std::optional<std::string> delayTimeline;
    float startDelay = 0;
    GameVector2 durationRange;
    /// The range from which the seconds between two items of a wave are drawn.
    GameVector2 spawnRateRange;
    /// The number of items in each wave, without those of `preWarmupCount`. With 0, items spawn until the run ends.
    /// `SpawnPlan::maxItemsInWave` limits both.
    int totalItems = 0;
    /// The number of additional items for each wave.
    int preWarmupCount = 0;
    /// The item that spawns. `Level::Initialize` sets it.
    Ref<Item> item;
};

/// A type of item that the player should collect. Each tapped item fills a ring a little more, and a full ring releases
/// a bonus item.
struct RequiredItem : Object {
    float GetRandomSize() const;

    static void Describe(Fields<RequiredItem>& fields);

    ItemType type = ItemType();
    int count = 0;
    Ref<ScheduledItem> bonusItem = New<ScheduledItem>();
    /// The bonus item disappears after this many taps at the latest.
    int bonusCount = 0;
    int bonusPoints = 0;
    GameVector2 bonusSize;
    Ref<Item> item;
};

struct Level : Object {
    /// Sets the field `item` of each entry in `scheduledItems` and `requiredItems` to the entry in `items` that has the
    /// same type.
    void Initialize();
    Ref<Item> GetItem(ItemType type) const;
    /// Copies what is needed to play the level, but not its hints, its story stage or its counters.
    Ref<Level> CreateCopy() const;

    static void Describe(Fields<Level>& fields);

    /// The id of the story stage during which the player can play this level. The reward for winning is the reward of
    /// this stage.
    int availableStoryQuestStage = 0;
    // This and the next field are ids of inventory items with which the server counts runs. The player receives one of
    // the first item for each won run, and one of the second for each finished run. 0 means no item.
    int winStateCounterUnitId = 0;
    int completeCounterUnitId = 0;
    Ref<Tutorial> tutorial = New<Tutorial>();
    float durationInSeconds = 0;
    int targetPoints = 0;
    std::vector<Ref<Item>> items;
    std::vector<Ref<ScheduledItem>> scheduledItems;
    std::vector<Ref<RequiredItem>> requiredItems;

private:
    void ReplaceNulls();
};

} // namespace Pellory::Streamer
