#pragma once

#include "game/story/model/quests/story_quest_stage_extension.h"
#include "game/story/records/story_quest.h"
#include "runtime/value.h"

namespace Pellory {

class StoryQuestDisplaySetting;

/// Writes what the screens show of a quest: its card, the rows of its tasks and the cells of its choices. Lists and
/// timers that the data holds already are filled again, so that what shows them keeps its place.
class StoryQuestWidgetDataPopulator {
public:
    /// What the "name" of a task's navigation hook may be.
    struct NavigationHookName {
        static constexpr const char* DEEP_LINK = "deep_link";
        static constexpr const char* LOCATE_INSTANCED_SITE = "locate_instanced_site";
        // These two lead to any place that suits them, but first to the "preferred_slots", the beginning of their ids.
        static constexpr const char* BUY_FURNITURE = "buy_furniture";
        static constexpr const char* IMPROVE_FURNITURE = "improve_furniture";
    };

    /// The part that every card has. `questInstance` is null for a quest that has not been started.
    static void PopulateStoryQuest(const ValueDictionary& data, const Ref<StoryQuest>& quest,
                                   const Ref<StoryQuestInstance>& questInstance);
    /// Leaves the data alone when the run's stage or quest is unknown.
    static void PopulateStoryQuestInstance(const ValueDictionary& data, const Ref<StoryQuestInstance>& questInstance);
    static void PopulateUnstartedStoryQuest(const ValueDictionary& data, const Ref<StoryQuest>& quest);
    static void PopulateEmptyStoryQuest(const ValueDictionary& data);

    /// `stageInstance` is null for a stage that has not begun. `showDeepLinks` lets an achievement lead to where its
    /// first unmet requirement can be met; a task with a hook of its own always leads there.
    static void PopulateTask(const ValueDictionary& dataItem, const Ref<StoryQuestStageTask>& task,
                             const Ref<StoryQuestStageInstanceProgression>& progression,
                             const Ref<StoryQuestStageInstance>& stageInstance, bool showDeepLinks);
    static void PopulateTaskRow(const ValueDictionary& dataItem, const Ref<StoryQuestStageTask>& task,
                                const Ref<StoryQuestStageInstanceProgression>& progression, bool inMultipleTaskSection,
                                const Ref<StoryQuestStageInstance>& stageInstance, bool showDeepLinks);
    /// Appends the cells of all groups.
    static void PopulateTaskGroups(const ValueList& dataList, const StoryQuestTaskStage& taskStage,
                                   const Ref<StoryQuestStageInstance>& stageInstance,
                                   const StoryQuestDisplaySetting& displaySetting, bool showDeepLinks);
    static void PopulateTaskSection(const ValueList& dataList, const std::vector<Ref<StoryQuestStageTask>>& tasks,
                                    const TaskProgressions& progressions, const std::string& conditionText,
                                    bool isSectionComplete, const Ref<StoryQuestStageInstance>& stageInstance,
                                    bool showDeepLinks);
    /// The "on_deep_link" callback of a task's row. It takes the row's "deep_link_params".
    static void OnDeepLink(const ValueList& args);

    static void PopulateChoices(const ValueDictionary& data, const std::vector<Ref<StoryQuestStageChoice>>& choices);
    static void PopulateChoiceCost(const ValueDictionary& data, const StoryQuestStageChoice& choice);

    /// The card of the daily quest whose stages are tiers of one count. Nothing when no quest is one.
    static std::optional<ValueDictionary> GetCumulativeDailyWidgetData();
    static std::optional<ValueDictionary> GetCumulativeDailyWidgetData(const Ref<StoryQuest>& quest);
};

} // namespace Pellory
