#pragma once

#include "engine/frame/routine.h"
#include "game/minigame/model/game_state.h"
#include "runtime/fields_fwd.h"

namespace Pellory::Streamer {

NAMED_ENUM(TutorialStoryType, INACTIVITY = 0, FIRST_BONUS = 1, FIRST_NEGATIVE_SCORE = 10, FIRST_SPAWN_NEGATIVE = 20,
           FIRST_SPAWN_POSITIVE = 21, FIRST_SPAWN_SPECIAL = 22);

/// Waits for a certain situation in a run, such as the first bonus item, and then fires once. An object of this base
/// class itself never fires.
class BaseTrigger : public Object {
public:
    using Ended = Event<const Ref<BaseTrigger>&>;

    /// Begins to watch a run, and stops watching the previous one.
    void StartTracking(const Ref<GameState>& run);
    /// Stops watching the run, so that the trigger can no longer fire.
    void StopTracking();

    /// The type of the hint that is shown when the trigger fires. Null in the base class, which has no hint.
    virtual std::optional<TutorialStoryType> StoryType() const { return std::nullopt; }

    static void Describe(Fields<BaseTrigger>& fields);

    Ended OnTriggered;

protected:
    virtual void Track() {}
    virtual void Untrack() {}

    /// Calls `Fire` after this many seconds. The time during which the run is paused doesn't count.
    void StartDelay(double seconds);
    void Fire();

    Ref<GameState> state;

private:
    Routine WaitAndFire();

    double delaySeconds = 0;
};

/// Fires if the player collects no item during the first `delay` seconds of the run.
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

/// Fires `delay` seconds after the first item of a certain category has spawned.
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

/// Fires when the player's points decrease for the first time.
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

/// The triggers for the hints of one level.
struct Tutorial : Object {
    /// Starts all triggers. Each trigger that fires calls `onTriggered`, until `StopTracking` is called.
    void StartTracking(const Ref<GameState>& state, const BaseTrigger::Ended::Observer& onTriggered);
    /// Stops all triggers. Must be called at the end of every run, because the triggers exist longer than the run.
    void StopTracking();

    static void Describe(Fields<Tutorial>& fields);

    std::vector<Ref<BaseTrigger>> triggers;
};

} // namespace Pellory::Streamer
