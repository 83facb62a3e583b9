#pragma once

#include "runtime/namespaces.h"

namespace Pellory {

class StoryQuestStore;

/// The prerequisite groups over the player's history. Their ids name a quest, a stage or a choice.
struct StoryQuestPrerequisiteGroups {
    static constexpr const char* QUESTS_STARTED = "story_quests_started";
    static constexpr const char* QUESTS_COMPLETED = "story_quests_completed";
    static constexpr const char* QUESTS_FAILED = "story_quests_failed";
    /// Seconds since the last start, by the device's clock. Nothing signals their passing.
    static constexpr const char* QUEST_AGES = "story_quest_ages";
    static constexpr const char* CHOICES = "story_quest_choices";
    static constexpr const char* STAGES_STARTED = "story_quest_stages_started";
    static constexpr const char* STAGES_COMPLETED = "story_quest_stages_completed";
    static constexpr const char* STAGES_FAILED = "story_quest_stages_failed";
    /// Signalled to global observers when a run changes. Rules cannot test it.
    static constexpr const char* QUEST_STATES = "story_quest_states";
};

/// Registers the groups' factories, and gives the store the drivers that signal them.
void SetUpStoryQuestPrerequisites(StoryQuestStore& store);

} // namespace Pellory
