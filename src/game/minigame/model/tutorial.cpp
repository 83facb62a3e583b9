/*
 * Watches a run for the situations in which a tutorial hint is due, and reports each one through a
 * trigger that fires at most once per start. `Tutorial` hands the run and one shared observer to
 * its triggers. Each subclass subscribes to an event of `GameState` in `Track`, and then either
 * fires directly or lets `WaitAndFire` count a delay first. `state` stays set while a trigger is
 * armed or waiting, and is null once it has fired or was stopped.
 */
#include "game/minigame/model/tutorial.h"

#include "engine/frame/frame_time.h"
#include "foundation/routines/coroutine_runner.h"
#include "runtime/fields.h"

namespace Pellory::Streamer {
namespace {

// The names are written into levels as "kind", so renaming a member changes the data format.
NAMED_ENUM(TriggerKind, Plain = 0, Inactivity = 1, FirstBonus = 2, FirstSpawn = 3, FirstNegativeScore = 4);

// Data without "kind" gives a plain `BaseTrigger`, which writes no "kind" either.
Ref<BaseTrigger> ChooseTrigger(const DictionaryRef& data, ReadContext& context) {
    const Value* kind = data.Find("kind");
    switch (kind ? FromValue<TriggerKind>(*kind, context) : TriggerKind::Plain) {
    case TriggerKind::Inactivity: return New<InactivityTrigger>();
    case TriggerKind::FirstBonus: return New<FirstBonusTrigger>();
    case TriggerKind::FirstSpawn: return New<FirstSpawnTrigger>();
    case TriggerKind::FirstNegativeScore: return New<FirstNegativeScoreTrigger>();
    default: return New<BaseTrigger>();
    }
}

/// Writes the member "OnTriggered" as null, and ignores it when reading. Other programs that read levels expect it.
template <class T>
void AddEvent(Fields<T>& fields) {
    fields.Property("OnTriggered", [](const T&) { return Value(); }, [](T&, const Value&) {});
}

template <class T, TriggerKind kind>
void AddKind(Fields<T>& fields) {
    AddEvent(fields);
    // Ignores "kind" when reading, because `ChooseTrigger` uses it to pick the class.
    fields.Property("kind", [](const T&) { return Value(EnumName(kind)); }, [](T&, const Value&) {});
}

} // namespace

void BaseTrigger::Describe(Fields<BaseTrigger>& fields) {
    AddEvent(fields);
    fields.ChooseAmong<InactivityTrigger, FirstBonusTrigger, FirstSpawnTrigger, FirstNegativeScoreTrigger>(
        ChooseTrigger);
}

void InactivityTrigger::Describe(Fields<InactivityTrigger>& fields) {
    fields.Add("delay", &InactivityTrigger::delay);
    AddKind<InactivityTrigger, TriggerKind::Inactivity>(fields);
}

void FirstBonusTrigger::Describe(Fields<FirstBonusTrigger>& fields) {
    fields.Add("delay", &FirstBonusTrigger::delay);
    AddKind<FirstBonusTrigger, TriggerKind::FirstBonus>(fields);
}

void FirstSpawnTrigger::Describe(Fields<FirstSpawnTrigger>& fields) {
    fields.Add("delay", &FirstSpawnTrigger::delay).Add("type", &FirstSpawnTrigger::type);
    AddKind<FirstSpawnTrigger, TriggerKind::FirstSpawn>(fields);
}

void FirstNegativeScoreTrigger::Describe(Fields<FirstNegativeScoreTrigger>& fields) {
    AddKind<FirstNegativeScoreTrigger, TriggerKind::FirstNegativeScore>(fields);
}

void Tutorial::Describe(Fields<Tutorial>& fields) {
    AddEvent(fields);
    fields.Add("triggers", &Tutorial::triggers);
}

void BaseTrigger::StartTracking(const Ref<GameState>& run) {
    StopTracking();
    // Must precede `Track`, whose overrides subscribe through `state`.
    state = run;
    Track();
}

void BaseTrigger::StopTracking() {
    // After firing, `state` is null, and the overrides of `Untrack` would dereference it.
    if (state)
        Untrack();
    // Must precede the clearing of `state`, which a waiting `WaitAndFire` reads after every frame.
    CoroutineRunner::Instance().StopCoroutine({this, &BaseTrigger::WaitAndFire});
    state = nullptr;
}

void BaseTrigger::StartDelay(double seconds) {
    delaySeconds = seconds;
    CoroutineRunner::Instance().StartCoroutine({this, &BaseTrigger::WaitAndFire});
}

Routine BaseTrigger::WaitAndFire() {
    double playedSeconds = 0;
    // Because of `<=`, even a delay of 0 waits for a frame. With a delay of 1 and frames of 0.5
    // seconds, the sum goes 0.5, 1.0, 1.5, so the trigger fires after the third frame.
    while (playedSeconds <= delaySeconds) {
        co_await NextFrame();
        if (!state->IsPaused())
            playedSeconds += Time::DeltaTime();
    }
    Fire();
}

// Disarms the trigger before it informs the observers, so an observer that calls `StopTracking`
// finds `state` null. After a bonus or spawn delay, `Untrack` runs here for the second time, so it
// must tolerate that.
void BaseTrigger::Fire() {
    Untrack();
    state = nullptr;
    OnTriggered.InvokeAndLogErrors(Ref(this));
}

void InactivityTrigger::Track() {
    state->OnPointsUpdate.Add({this, &InactivityTrigger::OnPoints});
    StartDelay(delay);
}

void InactivityTrigger::Untrack() {
    state->OnPointsUpdate.Remove({this, &InactivityTrigger::OnPoints});
}

void FirstBonusTrigger::Track() {
    state->OnBonusActivated.Add({this, &FirstBonusTrigger::OnBonus});
}

void FirstBonusTrigger::Untrack() {
    state->OnBonusActivated.Remove({this, &FirstBonusTrigger::OnBonus});
}

// Unsubscribes at once, so that another bonus during the delay doesn't start a second wait.
// `state` stays set, because `WaitAndFire` needs it to notice pauses.
void FirstBonusTrigger::OnBonus() {
    Untrack();
    StartDelay(delay);
}

std::optional<TutorialStoryType> FirstSpawnTrigger::StoryType() const {
    switch (type) {
    case ItemCategoryType::NEGATIVE: return TutorialStoryType::FIRST_SPAWN_NEGATIVE;
    case ItemCategoryType::SPECIAL: return TutorialStoryType::FIRST_SPAWN_SPECIAL;
    default: return TutorialStoryType::FIRST_SPAWN_POSITIVE;
    }
}

void FirstSpawnTrigger::Track() {
    state->OnEmojiSpawned.Add({this, &FirstSpawnTrigger::OnSpawned});
}

void FirstSpawnTrigger::Untrack() {
    state->OnEmojiSpawned.Remove({this, &FirstSpawnTrigger::OnSpawned});
}

void FirstSpawnTrigger::OnSpawned(ItemType spawnedType) {
    // Spawns of other categories leave the subscription in place, so the trigger keeps waiting for
    // a match.
    if (ItemTypeExtension::GetCategoryType(spawnedType) != type)
        return;
    Untrack();
    StartDelay(delay);
}

void FirstNegativeScoreTrigger::Track() {
    // The trigger is reused. If the last run ended at 40 points, a first update to 10 would
    // otherwise look like a loss.
    prevPoints = 0;
    state->OnPointsUpdate.Add({this, &FirstNegativeScoreTrigger::OnPoints});
}

void FirstNegativeScoreTrigger::Untrack() {
    state->OnPointsUpdate.Remove({this, &FirstNegativeScoreTrigger::OnPoints});
}

// Updates to 5, 8 and 6 fire at 6. A first update to -1 fires immediately, because the comparison
// starts at 0.
void FirstNegativeScoreTrigger::OnPoints(int points) {
    const bool hasLostPoints = points < prevPoints;
    prevPoints = points;
    if (hasLostPoints)
        Fire();
}

void Tutorial::StartTracking(const Ref<GameState>& state, const BaseTrigger::Ended::Observer& onTriggered) {
    // Also clears the old observers. Otherwise a restarted trigger would call the observers of
    // earlier runs too.
    StopTracking();
    for (const Ref<BaseTrigger>& trigger : triggers) {
        trigger->OnTriggered.Add(onTriggered);
        trigger->StartTracking(state);
    }
}

void Tutorial::StopTracking() {
    for (const Ref<BaseTrigger>& trigger : triggers) {
        trigger->OnTriggered.Clear();
        trigger->StopTracking();
    }
}

} // namespace Pellory::Streamer
