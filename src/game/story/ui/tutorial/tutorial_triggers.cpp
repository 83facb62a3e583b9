/*
 * Turns changes in the game's stores into tutorial triggers. `ObserveGame` first registers the
 * handlers below, then runs several of them once itself, so that facts from before the
 * registration count too. Some handlers build the full set of triggers of one type and hand it to
 * `ReplaceTriggers`. Others add or remove single triggers for the entries they look at. Handlers
 * create a new trigger object even for a removal, so everything here relies on triggers being
 * equal when their type and value are equal.
 */
#include "game/common/timers/abstract_timer_tracker.h"
#include "game/common/timers/timer_tracking_controller.h"
#include "game/equipment/model/equipment_store.h"
#include "game/equipment/model/user_equipment_instance_extension.h"
#include "game/equipment/records/equipment.h"
#include "game/events/model/competitions/competition_store.h"
#include "game/events/model/competitions/user_competition_extension.h"
#include "game/groups/model/ally_store.h"
#include "game/groups/model/group_store.h"
#include "game/heroes/model/hero_store.h"
#include "game/heroes/model/user_hero_extension.h"
#include "game/home/model/city_store.h"
#include "game/inventory/model/item_store.h"
#include "game/realm/model/marches/march_extension.h"
#include "game/realm/model/realm_store.h"
#include "game/research/model/action_record_store.h"
#include "game/research/model/requirement_store.h"
#include "game/story/model/quests/story_quest_instance_extension.h"
#include "game/story/model/quests/story_quest_store.h"
#include "game/story/model/tutorial/tutorial_store.h"
#include "game/story/ui/tutorial/tutorial_controller.h"
#include "ui/navigation/navigation_controller.h"

// This part of `TutorialController` observes the stores, and turns what they contain into triggers.

namespace Pellory {

using enum TutorialTriggerType;

void TutorialController::ObserveGame() {
    TutorialStore& tutorial = TutorialStore::Instance();
    EquipmentStore& equipment = EquipmentStore::Instance();
    StoryQuestStore& quests = StoryQuestStore::Instance();
    CompetitionStore& competitions = CompetitionStore::Instance();
    HeroStore& heroes = HeroStore::Instance();
    CityStore& city = CityStore::Instance();

    // A change in one of these sources only schedules a check and touches no trigger. `userHeroes`
    // and `userEquipmentInstances` are observed again below, by handlers that do update triggers.
    // The check waits for the next frame, so it doesn't matter which of the two callbacks for such
    // a source runs first.
    for (const ObservationSource& source : std::initializer_list<ObservationSource>{
             tutorial.userTutorials, tutorial.currentTutorialStage, tutorial.completedTutorials,
             AllyStore::Instance().observableAllyStatsInfo, equipment.userEquipmentInstances,
             RequirementStore::Instance().userRequirements, heroes.userHeroes, city.userLands, city.userConstructions,
             GroupStore::Instance().groupInfo, ItemStore::Instance().userItems, quests.storyQuestInstances,
             ActionRecordStore::Instance().userActionRecords})
        observations.Observe(source, {this, &TutorialController::CheckAfterChange});

    observations.ObserveDiff(tutorial.tutorialCheckpoints, {this, &TutorialController::OnTutorialCheckpointUpdate});
    observations.Observe(heroes.userHeroes, {this, &TutorialController::OnUserHeroUpdate});
    observations.ObserveDiff(RealmStore::Instance().userMarches, {this, &TutorialController::OnUserMarchesUpdate});
    observations.Observe(equipment.equippedSlotsByLandId, {this, &TutorialController::OnEquippedLandSlotsUpdate});
    observations.Observe(equipment.userEquipmentInstances, {this, &TutorialController::OnUserEquipmentInstancesUpdate});
    observations.ObserveDiff(quests.storyQuestStageInstanceProgressions,
                             {this, [this](const Dictionary<int64_t, TaskProgressions>& changes) {
                                  // Only the ids are passed on. The handler reads the stage
                                  // instances from the store, so it can also be called with the
                                  // ids of all progressions, as is done at the end of this
                                  // function.
                                  OnStoryQuestProgressionUpdate(changes.Keys());
                              }});
    observations.Observe(quests.storyQuestStageChoiceResults,
                         {this, &TutorialController::OnStoryQuestChoiceResultsUpdate});
    observations.Observe(competitions.competitionProgresses, {this, &TutorialController::OnCompetitionProgressUpdate});
    observations.Observe(NavigationController::Instance().navigationTargetObservable,
                         {this, &TutorialController::OnNavigationTargetUpdate});
    auto& navigation = NavigationController::Instance().navigationCompletionObservable;
    const ObserverCallback<Ref<NavigationHint>> onNavigation{this, &TutorialController::OnNavigationComplete};
    // `ObservationSet::Observe` only accepts callbacks without arguments.
    navigation.Observe(onNavigation);
    // Lets `observations` end this observation together with the others. The lambda keeps its own
    // copy of `onNavigation`, because the local variable is gone by the time it runs and the
    // removal needs an equal callback. `navigation` refers to the member of the
    // `NavigationController`, not to a local object, so it may be captured by reference.
    observations.Add({&navigation, [&navigation, onNavigation] { navigation.RemoveObservation(onNavigation); }});

    // Adds the tutorial's triggers for the timers that are already running. When a timer starts later, its tracker adds
    // the trigger.
    const TimerTrackingController& timers = TimerTrackingController::Instance();
    for (const TimerType type : EnumValues<TimerType>()) {
        if (const Ref<TimerTrackerMap> trackers = timers.GetTrackerObservableDictionary(type)) {
            for (const Ref<AbstractTimerTracker>& tracker : trackers->Values())
                tracker->UpdateTutorial();
        }
    }

    // Adds the triggers for the present state of the game. Those for heroes and marches are missing here, because they
    // are added only when a hero or a march changes.
    OnTutorialCheckpointUpdate(tutorial.tutorialCheckpoints.Items(), /*removed=*/{});
    OnEquippedLandSlotsUpdate();
    OnUserEquipmentInstancesUpdate();
    OnStoryQuestProgressionUpdate(quests.storyQuestStageInstanceProgressions.Keys());
    OnStoryQuestChoiceResultsUpdate();
    OnCompetitionProgressUpdate();
}

void TutorialController::OnTutorialCheckpointUpdate(const std::vector<int>& added, const std::vector<int>& removed) {
    // At the start, `ObserveGame` passes all present checkpoints as `added` and nothing as
    // `removed`.
    for (const int id : added)
        AddTrigger(New<IntTutorialTrigger>(TUTORIAL_CHECKPOINT_TRIGGER, id));
    for (const int id : removed)
        RemoveTrigger(New<IntTutorialTrigger>(TUTORIAL_CHECKPOINT_TRIGGER, id));
}

// Goes through all heroes after each change, since this observation doesn't tell which hero
// changed. `SetTrigger` receives false for a hero who isn't home, so the same call also withdraws
// the trigger when the hero leaves.
void TutorialController::OnUserHeroUpdate() {
    for (const auto& [type, hero] : HeroStore::Instance().userHeroes) {
        if (hero->postId)
            SetTrigger(New<IntTutorialTrigger>(HOME_HERO_TRIGGER, type), UserHeroExtension::IsHome(*hero));
    }
}

void TutorialController::OnUserMarchesUpdate(const Dictionary<RealmKey, Ref<March>>& previousMarches) {
    const auto& marches = RealmStore::Instance().userMarches;
    // Gives no key for a null march, so that new marches, ended marches and changed marches can
    // all take the same path below.
    const auto keyOf = [](const Ref<March>& march) {
        return march ? MarchExtension::GetMarchtutorialTriggerKey(*march) : std::nullopt;
    };
    // The keys of all marches are gathered before any trigger changes, because several marches can
    // share a key and the order of the changes must not matter. For example, if one march goes
    // from key A to B while another goes from B to C, this set holds B and C. The loop below then
    // removes A, keeps B although the second march has left it, and adds C.
    HashSet<std::string> currentKeys;
    for (const auto& [id, march] : marches) {
        if (const auto key = keyOf(march))
            currentKeys.Add(*key);
    }
    // `previousMarches` only contains the marches that have changed. For a new march, `previous` is null.
    for (const auto& [id, previous] : previousMarches) {
        const auto previousKey = keyOf(previous);
        const auto currentKey = keyOf(marches.Get(id));
        if (previousKey == currentKey)
            continue;
        // Removes the trigger for the march's previous state, unless another march has the same trigger key.
        if (previousKey && !currentKeys.Contains(*previousKey))
            RemoveTrigger(New<StringTutorialTrigger>(USER_MARCH_TRIGGER, *previousKey));
        if (currentKey)
            AddTrigger(New<StringTutorialTrigger>(USER_MARCH_TRIGGER, *currentKey));
    }
}

// A slot's trigger doesn't say on which land the piece is equipped. If the same slot is filled on
// two lands and one is emptied, the trigger is still in the new set and stays active. It goes away
// when the slot is empty on every land.
void TutorialController::OnEquippedLandSlotsUpdate() {
    ActiveTutorialTriggers equippedTriggers;
    for (const auto& [land, slots] : EquipmentStore::Instance().equippedSlotsByLandId) {
        for (const auto& [slot, piece] : slots) {
            if (piece)
                equippedTriggers.Add(New<StringTutorialTrigger>(EQUIPMENT_SLOT_EQUIPPED_TRIGGER, slot));
        }
    }
    ReplaceTriggers(EQUIPMENT_SLOT_EQUIPPED_TRIGGER, equippedTriggers);
}

void TutorialController::OnUserEquipmentInstancesUpdate() {
    // Each trigger says that the player owns a piece for this slot, even if the piece is already in use.
    ActiveTutorialTriggers equippableTriggers;
    for (const auto& [id, piece] : EquipmentStore::Instance().userEquipmentInstances) {
        const Ref<Equipment> equipment = UserEquipmentInstanceExtension::GetEquipmentTechTree(*piece);
        const std::string slot = equipment ? equipment->equipability->requiredSlotId.value_or("") : "";
        const bool isEnabledInTables = equipment && equipment->active;
        // A piece adds no trigger if its equipment record is missing or inactive, or if the record
        // names no required slot.
        if (!slot.empty() && isEnabledInTables)
            equippableTriggers.Add(New<StringTutorialTrigger>(EQUIPMENT_SLOT_EQUIPPABLE_TRIGGER, slot));
    }
    ReplaceTriggers(EQUIPMENT_SLOT_EQUIPPABLE_TRIGGER, equippableTriggers);
}

// Changes only what differs, so that a trigger in both sets is never missing in between. If slots
// A and B are active and the new set holds B and C, A is removed, B stays, and C is added.
// `AddTrigger` is called for B as well, although it is already active.
void TutorialController::ReplaceTriggers(TriggerType type, const ActiveTutorialTriggers& triggers) {
    // Loops over a copy, because `RemoveTrigger` changes `activeTriggers` and would disturb a loop
    // over the set itself.
    for (const Ref<TutorialTrigger>& trigger : activeTriggers.ToVector()) {
        if (trigger->triggerType == type && !triggers.Contains(trigger))
            RemoveTrigger(trigger);
    }
    for (const Ref<TutorialTrigger>& trigger : triggers)
        AddTrigger(trigger);
}

// The ids belong to stage instances, but the trigger carries the `stageId` of the stage. An id
// without a stage instance in the store is skipped, and leaves the triggers as they are.
void TutorialController::OnStoryQuestProgressionUpdate(const std::vector<int64_t>& stageInstanceIds) {
    for (const int64_t id : stageInstanceIds) {
        if (const Ref<StoryQuestStageInstance> stageInstance =
                StoryQuestStore::Instance().storyQuestStageInstances.Get(id))
            SetTrigger(New<IntTutorialTrigger>(STORY_QUEST_COMPLETABLE_TRIGGER, stageInstance->stageId),
                       StoryQuestStageInstanceExtension::IsReadyForCompletion(*stageInstance));
    }
}

// A choice counts as made once its result has a count other than 0. This function only adds
// triggers and never withdraws one.
void TutorialController::OnStoryQuestChoiceResultsUpdate() {
    for (const auto& [choice, result] : StoryQuestStore::Instance().storyQuestStageChoiceResults) {
        if (result && result->count != 0)
            AddTrigger(New<IntTutorialTrigger>(STORY_QUEST_CHOICE_MADE, choice));
    }
}

// Builds the whole set anew, so the trigger of a competition disappears as soon as `CanCollect` no
// longer holds for it.
void TutorialController::OnCompetitionProgressUpdate() {
    ActiveTutorialTriggers collectableTriggers;
    for (const auto& [id, userCompetition] : CompetitionStore::Instance().competitionProgresses) {
        const auto instance = UserCompetitionExtension::GetCompetitionInstance(*userCompetition);
        if (instance && UserCompetitionExtension::CanCollect(*userCompetition))
            collectableTriggers.Add(New<IntTutorialTrigger>(COMPETITION_COMPLETABLE_TRIGGER, instance->competitionId));
    }
    ReplaceTriggers(COMPETITION_COMPLETABLE_TRIGGER, collectableTriggers);
}

// Only the latest completed navigation has a trigger. The old one must be cleared first, because
// clearing the type afterwards would also delete the new trigger. The trigger stores the target as
// JSON, so it is compared by the target's content. `target` must not be null.
void TutorialController::OnNavigationComplete(const Ref<NavigationHint>& target) {
    ClearTriggerType(NAVIGATION_COMPLETION_TRIGGER);
    AddTrigger(New<JSONTutorialTrigger>(NAVIGATION_COMPLETION_TRIGGER, target->ToJSON()));
}

} // namespace Pellory
