#pragma once

#include "engine/frame/routine.h"
#include "game/minigame/model/game_state.h"
#include "runtime/fields_fwd.h"

namespace Pellory::Streamer {

NAMED_ENUM(TutorialStoryType, INACTIVITY = 0, FIRST_BONUS = 1, FIRST_NEGATIVE_SCORE = 10, FIRST_SPAWN_NEGATIVE = 20,
           FIRST_SPAWN_POSITIVE = 21, FIRST_SPAWN_SPECIAL = 22);

/// Waits for one situation of a run, and then fires once. This one never does: a level's text may name a kind that is
/// unknown here.
class BaseTrigger : public Object {
public:
    using Ended = Event<const Ref<BaseTrigger>&>;

    /// Begins to watch a run, and forgets the one before.
    void StartTracking(const Ref<GameState>& run);
    /// After this it no longer fires.
    void StopTracking();

    /// What the game says about it; none for this kind.
    virtual std::optional<TutorialStoryType> StoryType() const { return std::nullopt; }

    static void Describe(Fields<BaseTrigger>& fields);

    Ended OnTriggered;

protected:
    virtual void Track() {}
    virtual void Untrack() {}

    /// Fires after so many seconds of play that is not paused.
    void StartDelay(double seconds);
    void Fire();

    Ref<GameState> state;

private:
    Routine WaitAndFire();

    double delaySeconds = 0;
};

/// Nobody has tapped an item for the first `delay` seconds.
class InactivityTrigger final : public BaseTrigger {
public:
    std::optional<TutorialStoryType> StoryType() const override { return TutorialStoryType::INACTIVITY; }
    static void Describe(Fields<InactivityTrigger>& fields);

    float delay = 0;

protected:
    void Track() override;
    void Untrack() override;

private:
    void OnPoints(int) { StopTracking(); }
};

class FirstBonusTrigger final : public BaseTrigger {
public:
    std::optional<TutorialStoryType> StoryType() const override { return TutorialStoryType::FIRST_BONUS; }
    static void Describe(Fields<FirstBonusTrigger>& fields);

    int delay = 0;

protected:
    void Track() override;
    void Untrack() override;

private:
    void OnBonus();
};

/// The first item of one category.
class FirstSpawnTrigger final : public BaseTrigger {
public:
    std::optional<TutorialStoryType> StoryType() const override;
    static void Describe(Fields<FirstSpawnTrigger>& fields);

    int delay = 0;
    ItemCategoryType type = ItemCategoryType::POSITIVE;

protected:
    void Track() override;
    void Untrack() override;

private:
    void OnSpawned(ItemType spawned);
};

/// The total has fallen for the first time.
class FirstNegativeScoreTrigger final : public BaseTrigger {
public:
    std::optional<TutorialStoryType> StoryType() const override { return TutorialStoryType::FIRST_NEGATIVE_SCORE; }
    static void Describe(Fields<FirstNegativeScoreTrigger>& fields);

protected:
    void Track() override;
    void Untrack() override;

private:
    void OnPoints(int points);

    int prevPoints = 0;
};

/// The hints of one level.
struct Tutorial : Object {
    /// `onTriggered` hears of each trigger that fires, until the stop.
    void StartTracking(const Ref<GameState>& state, const BaseTrigger::Ended::Observer& onTriggered);
    /// Must follow every start, however the run ends.
    void StopTracking();

    static void Describe(Fields<Tutorial>& fields);

    std::vector<Ref<BaseTrigger>> triggers;
};

} // namespace Pellory::Streamer
