/*
 * Binds the data keys of quests and of the tabs in the quest list to members of their records, so
 * a key here must change together with the data that uses it.
 */
#include "game/story/records/story_quest.h"

#include "runtime/fields.h"

namespace Pellory {

// `ui_view`, `entity_type`, `scope` and `cycle_mode` are bound as plain strings, to be compared
// with the constants in the header, so a new value needs no change here.
void StoryQuest::Describe(Fields<StoryQuest>& fields) {
    fields.Add("quest_id", &StoryQuest::questId)
        .Add("title", &StoryQuest::title)
        .Add("description", &StoryQuest::description)
        .Add("viewing_prerequisites", &StoryQuest::viewingPrerequisites)
        .Add("starting_prerequisites", &StoryQuest::startingPrerequisites)
        .Add("style", &StoryQuest::style)
        .Add("ui_view", &StoryQuest::uiView)
        .Add("ui_view_id", &StoryQuest::uiViewId)
        .Add("entity_type", &StoryQuest::entityType)
        .Add("scope", &StoryQuest::scope)
        .Add("available_start_date", &StoryQuest::availableStartDate)
        .Add("available_end_date", &StoryQuest::availableEndDate)
        .Add("available_duration", &StoryQuest::availableDuration)
        .Add("duration", &StoryQuest::duration)
        .Add("cooldown_duration", &StoryQuest::cooldownDuration)
        .Add("cycle_mode", &StoryQuest::cycleMode)
        .Add("auto_start", &StoryQuest::autoStart)
        .Add("starting_stage_id", &StoryQuest::startingStageId)
        .Add("sort_rank", &StoryQuest::sortRank)
        .Add("tab_id", &StoryQuest::tabId)
        .Add("active", &StoryQuest::active);
}

// `tab_id` is a plain number here but optional in `StoryQuest`, so a quest can have no tab.
void StoryQuestTab::Describe(Fields<StoryQuestTab>& fields) {
    fields.Add("tab_id", &StoryQuestTab::tabId)
        .Add("tab_name", &StoryQuestTab::tabName)
        .Add("style", &StoryQuestTab::style)
        .Add("active", &StoryQuestTab::active);
}

} // namespace Pellory
