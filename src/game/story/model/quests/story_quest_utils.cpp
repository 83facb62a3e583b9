/*
 * Sorts mixed lists of available and running quests, and looks up a quest's current stage, its
 * giver's picture and whether it is a cumulative daily quest. For sorting, `KeyOf` turns each
 * entry into a `SortKey`, the pairs of key and entry are sorted, and the entries are written back
 * into the caller's list. The daily flag comes from the quest's style, and serves both the sort
 * key and the search for the daily quest that is visible now.
 */
#include "game/story/model/quests/story_quest_utils.h"

#include "game/core/stores/time_sync_store.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/story/model/quests/story_quest_extension.h"
#include "game/story/model/quests/story_quest_instance_extension.h"
#include "game/story/records/story_quest_stage.h"
#include "runtime/sort.h"

namespace Pellory {
namespace {

/// The key by which quests are sorted. The members are compared in this order, and false comes before true.
struct SortKey {
    // Stays true for an instance whose quest is unknown, which puts it behind all entries with a
    // known quest.
    bool hasNoQuest = true;
    bool isNotOnTop = true;
    bool cannotBeCompleted = true;
    bool isStarted = true;
    bool isViewed = true;
    // Entries without an end date keep the maximum, so they come after those with a deadline if
    // the members above are equal.
    int64_t endDate = INT64_MAX;
    int sortRank = 0;
    int questId = 0;

    // An earlier member outweighs all later ones: an unstarted quest that ends at 500 comes before
    // a started one that ends at 100, if the members above `isStarted` are equal.
    auto operator<=>(const SortKey&) const = default;
};

SortKey KeyFromTable(const StoryQuest& quest, bool putDailyQuestOnTop) {
    // If `putDailyQuestOnTop` is false, `isNotOnTop` is true for every quest and so doesn't affect
    // their order.
    return {.hasNoQuest = false,
            .isNotOnTop = !putDailyQuestOnTop || !StoryQuestUtils::IsCumulativeDaily(quest),
            .sortRank = quest.sortRank,
            .questId = quest.questId};
}

SortKey KeyOf(const Ref<Object>& entry, bool putDailyQuestOnTop) {
    SortKey key;
    if (const Ref<StoryQuest> quest = entry.As<StoryQuest>()) {
        key = KeyFromTable(*quest, putDailyQuestOnTop);
        // An available quest has no stage instance to complete. With `cannotBeCompleted` and
        // `isStarted`, a completable instance gets (false, true), an unstarted quest (true, false)
        // and any other instance (true, true), which gives the three groups in this order.
        key.cannotBeCompleted = true;
        // Also true if the quest has ended and has no cooldown, because the player can't start it again.
        key.isStarted = StoryQuestExtension::IsAlreadyStarted(*quest);
        key.isViewed = !StoryQuestExtension::IsUnviewed(*quest);
        key.endDate = StoryQuestExtension::GetDisplayEndDate(*quest).value_or(INT64_MAX);
    } else if (const Ref<StoryQuestInstance> instance = entry.As<StoryQuestInstance>()) {
        // This replaces the whole key, so it must come before the assignments below, which would
        // otherwise be lost.
        if (const Ref<StoryQuest> questOfInstance = StoryQuestInstanceExtension::GetStoryQuest(*instance))
            key = KeyFromTable(*questOfInstance, putDailyQuestOnTop);
        const Ref<StoryQuestStageInstance> stageInstance = StoryQuestInstanceExtension::GetStageInstance(*instance);
        key.cannotBeCompleted =
            !stageInstance || !StoryQuestStageInstanceExtension::IsReadyForCompletion(*stageInstance);
        key.isStarted = true;
        key.isViewed = !StoryQuestInstanceExtension::IsUnviewed(*instance);
        key.endDate = stageInstance ? stageInstance->maximumEndDate.value_or(INT64_MAX) : INT64_MAX;
    }
    // An entry of any other type still has the default key here, and comes after the known quests.
    return key;
}

} // namespace

StoryQuestUtils::CurrentStage StoryQuestUtils::GetCurrentStage(const Ref<StoryQuest>& quest,
                                                               const Ref<StoryQuestInstance>& questInstance) {
    if (!questInstance)
        return {quest ? StoryQuestExtension::GetStartingStage(*quest) : nullptr, nullptr};
    const Ref<StoryQuestStageInstance> stageInstance = StoryQuestInstanceExtension::GetStageInstance(*questInstance);
    const Ref<StoryQuestStage> stage =
        stageInstance ? StoryQuestStageInstanceExtension::GetStoryQuestStage(*stageInstance) : nullptr;
    // If the stage can't be found, its instance is dropped too, so callers never receive an
    // instance without its stage.
    return stage ? CurrentStage{stage, stageInstance} : CurrentStage();
}

std::string StoryQuestUtils::GetQuestGiverImageAddress(const StoryQuest& quest, const Ref<StoryQuestStage>& stage) {
    constexpr const char* key = "quest_giver_image_address";
    return quest.style.Get(key).AsOr(stage ? stage->style.Get(key).AsOrDefault<std::string>() : "");
}

bool StoryQuestUtils::IsCumulativeDaily(const StoryQuest& quest) {
    return quest.style.Get("is_cumulative_daily").AsOr(false);
}

bool StoryQuestUtils::IsCumulativeDaily(int questId) {
    const Ref<StoryQuest> quest = TechTreeStore::Tables().storyQuests[questId];
    return quest && IsCumulativeDaily(*quest);
}

Ref<StoryQuest> StoryQuestUtils::GetCumulativeDailyStoryQuest() {
    // A cumulative daily quest adds up the progress in all of its stages. The table may contain several of them, so
    // this skips those that are hidden or outside their date range.
    const double now = TimeSyncStore::Instance().CurrentServerTimestamp();
    // If several quests qualify, the first in the table's order is returned.
    for (const auto& [id, quest] : TechTreeStore::Tables().storyQuests) {
        if (IsCumulativeDaily(*quest) && StoryQuestExtension::CanView(*quest) &&
            StoryQuestExtension::IsInAvailableDateRange(*quest, now))
            return quest;
    }
    return nullptr;
}

void StoryQuestUtils::SortQuestsAndQuestInstances(std::vector<Ref<Object>>& entries, bool putCumulativeDailyOnTop) {
    // Calculates each key only once, instead of at every comparison.
    std::vector<std::pair<SortKey, Ref<Object>>> entriesWithKeys;
    for (const Ref<Object>& entry : entries)
        entriesWithKeys.emplace_back(KeyOf(entry, putCumulativeDailyOnTop), entry);
    Sort(entriesWithKeys, [](const auto& a, const auto& b) { return a.first <=> b.first; });
    // Overwrites the list in place. The number of pairs equals the number of entries, so the list
    // needs no resizing.
    std::ranges::transform(entriesWithKeys, entries.begin(),
                           [](const auto& entryWithKey) { return entryWithKey.second; });
}

} // namespace Pellory
