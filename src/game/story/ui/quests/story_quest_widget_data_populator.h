#pragma once

#include "game/story/model/quests/story_quest_stage_extension.h"
#include "game/story/records/story_quest.h"
#include "runtime/value.h"

namespace Pellory {

class StoryQuestDisplaySetting;

/// Writes the widget data for quests: the quest's card, the cells of its tasks and those of its choices. If the timer
/// and the lists of rewards and choices are already in the data, they are reused, so that their widgets keep their
/// state.
class StoryQuestWidgetDataPopulator {
public:
    /// The possible values of "name" in `StoryQuestStageTask::navigationHook`, which defines where the task's button
    /// leads.
    struct NavigationHookName {
        static constexpr const char* DEEP_LINK = "deep_link";
        static constexpr const char* LOCATE_INSTANCED_SITE = "locate_instanced_site";
        // If a `navigationHook` has this or the next name, the task's button leads to a slot for furniture, which the
        // client chooses. Slots whose ids begin with the text in the member "preferred_slots" of the `navigationHook`
        // are more likely to be chosen.
        static constexpr const char* BUY_FURNITURE = "buy_furniture";
        static constexpr const char* IMPROVE_FURNITURE = "improve_furniture";
    };

    /// Writes the data that all quest cards need. `questInstance` is null if the quest hasn't been started.
    static void PopulateStoryQuest(const DictionaryRef& data, const Ref<StoryQuest>& quest,
                                   const Ref<StoryQuestInstance>& questInstance);
    /// Writes the card of a quest that has been started. Does nothing if the quest or its current stage is unknown.
    static void PopulateStoryQuestInstance(const DictionaryRef& data, const Ref<StoryQuestInstance>& questInstance);
    static void PopulateUnstartedStoryQuest(const DictionaryRef& data, const Ref<StoryQuest>& quest);
    /// Resets parts of the card, such as the next task, because the card may have shown another quest.
    static void PopulateEmptyStoryQuest(const DictionaryRef& data);

    /// Writes the widget data of one task. `stageInstance` is null if the stage hasn't begun. With `showDeepLinks`, a
    /// task without a `navigationHook` can have a link to a view that helps to meet its requirements.
    static void PopulateTask(const DictionaryRef& dataItem, const Ref<StoryQuestStageTask>& task,
                             const Ref<StoryQuestStageInstanceProgression>& progression,
                             const Ref<StoryQuestStageInstance>& stageInstance, bool showDeepLinks);
    static void PopulateTaskRow(const DictionaryRef& dataItem, const Ref<StoryQuestStageTask>& task,
                                const Ref<StoryQuestStageInstanceProgression>& progression, bool inMultipleTaskSection,
                                const Ref<StoryQuestStageInstance>& stageInstance, bool showDeepLinks);
    /// Appends the cells for all task groups of the stage to `dataList`.
    static void PopulateTaskGroups(const ListRef& dataList, const StoryQuestTaskStage& taskStage,
                                   const Ref<StoryQuestStageInstance>& stageInstance,
                                   const StoryQuestDisplaySetting& displaySetting, bool showDeepLinks);
    static void PopulateTaskSection(const ListRef& dataList, const std::vector<Ref<StoryQuestStageTask>>& tasks,
                                    const TaskProgressions& progressions, const std::string& conditionText,
                                    bool isSectionComplete, const Ref<StoryQuestStageInstance>& stageInstance,
                                    bool showDeepLinks);
    /// The callback "on_deep_link" of a task's cell. Its arguments are the cell's "deep_link_params".
    static void OnDeepLink(const ListRef& args);

    static void PopulateChoices(const DictionaryRef& data, const std::vector<Ref<StoryQuestStageChoice>>& choices);
    static void PopulateChoiceCost(const DictionaryRef& data, const StoryQuestStageChoice& choice);

    /// Returns the widget data of the cumulative daily quest, whose stages all count towards the same total. Null if
    /// the player can't see such a quest now.
    static std::optional<DictionaryRef> GetCumulativeDailyWidgetData();
    static std::optional<DictionaryRef> GetCumulativeDailyWidgetData(const Ref<StoryQuest>& quest);
};

} // namespace Pellory
