#include "game/story/model/quests/story_quest_utils.h"

#include "game/core/tables/tech_tree_store.h"
#include "game/story/model/quests/story_quest_extension.h"
#include "game/story/model/quests/story_quest_instance_extension.h"
#include "game/story/records/story_quest_stage.h"
#include "runtime/sort.h"

namespace Pellory {
namespace {

struct SortData {
    Ref<Object> entry;
    /// Null for an entry that has no known quest.
    Ref<StoryQuest> storyQuest = {};
    bool canCompleteStage = false;
    bool isUnviewed = false;
    bool isUnstarted = false;
    std::optional<int> maximumEndDate = {};

    auto Key(bool putCumulativeDailyOnTop) const {
        const bool isOnTop = putCumulativeDailyOnTop && storyQuest && StoryQuestUtils::IsCumulativeDaily(*storyQuest);
        return std::tuple(!storyQuest, !isOnTop, !canCompleteStage, !isUnstarted, !isUnviewed,
                          maximumEndDate.value_or(INT32_MAX), storyQuest ? storyQuest->sortRank : 0,
                          storyQuest ? storyQuest->questId : 0);
    }
};

SortData CreateSortData(const Ref<Object>& entry) {
    if (const Ref<StoryQuest> quest = entry.As<StoryQuest>()) {
        return {.entry = entry,
                .storyQuest = quest,
                .isUnviewed = StoryQuestExtension::IsUnviewed(*quest),
                .isUnstarted = !StoryQuestExtension::IsAlreadyStarted(*quest),
                .maximumEndDate = StoryQuestExtension::GetDisplayEndDate(*quest)};
    }
    if (const Ref<StoryQuestInstance> instance = entry.As<StoryQuestInstance>()) {
        const Ref<StoryQuestStageInstance> stage = StoryQuestInstanceExtension::GetStageInstance(*instance);
        return {.entry = entry,
                .storyQuest = StoryQuestInstanceExtension::GetStoryQuest(*instance),
                .canCompleteStage = stage && StoryQuestStageInstanceExtension::IsReadyForCompletion(*stage),
                .isUnviewed = StoryQuestInstanceExtension::IsUnviewed(*instance),
                .maximumEndDate = stage ? stage->maximumEndDate : std::nullopt};
    }
    return {entry};
}

} // namespace

StoryQuestUtils::CurrentStage StoryQuestUtils::GetCurrentStage(const Ref<StoryQuest>& quest,
                                                               const Ref<StoryQuestInstance>& questInstance) {
    if (!questInstance)
        return {quest ? StoryQuestExtension::GetStartingStage(*quest) : nullptr, nullptr};
    const Ref<StoryQuestStageInstance> run = StoryQuestInstanceExtension::GetStageInstance(*questInstance);
    const Ref<StoryQuestStage> stage = run ? StoryQuestStageInstanceExtension::GetStoryQuestStage(*run) : nullptr;
    return stage ? CurrentStage{stage, run} : CurrentStage();
}

std::string StoryQuestUtils::GetQuestGiverImageAddress(const StoryQuest& quest, const Ref<StoryQuestStage>& stage) {
    constexpr const char* key = "quest_giver_image_address";
    return quest.style.Get(key).AsOr(stage ? stage->style.Get(key).AsOr<std::string>() : "");
}

bool StoryQuestUtils::IsCumulativeDaily(const StoryQuest& quest) {
    return quest.style.Get("is_cumulative_daily").AsOr(false);
}

bool StoryQuestUtils::IsCumulativeDaily(int questId) {
    const Ref<StoryQuest> quest = TechTreeStore::Tables().storyQuests[questId];
    return quest && IsCumulativeDaily(*quest);
}

Ref<StoryQuest> StoryQuestUtils::GetCumulativeDailyStoryQuest() {
    for (const auto& [id, quest] : TechTreeStore::Tables().storyQuests) {
        if (quest && IsCumulativeDaily(*quest))
            return quest;
    }
    return nullptr;
}

void StoryQuestUtils::SortQuestsAndQuestInstances(std::vector<Ref<Object>>& entries, bool putCumulativeDailyOnTop) {
    std::vector<SortData> keyed;
    std::ranges::transform(entries, std::back_inserter(keyed), &CreateSortData);
    SortBy(keyed, [&](const SortData& data) { return data.Key(putCumulativeDailyOnTop); });
    std::ranges::transform(keyed, entries.begin(), &SortData::entry);
}

} // namespace Pellory
