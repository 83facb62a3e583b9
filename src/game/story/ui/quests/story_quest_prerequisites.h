#pragma once

#include "runtime/namespaces.h"

namespace Pellory {

class StoryQuestStore;

/// The names of the prerequisite groups about the player's quests. The ids in these prerequisites are those of quests,
/// stages or choices.
struct StoryQuestPrerequisiteGroups {
    static constexpr const char* QUESTS_STARTED = "story_quests_started";
    static constexpr const char* QUESTS_COMPLETED = "story_quests_completed";
    static constexpr const char* QUESTS_FAILED = "story_quests_failed";
    /// Prerequisites of this group compare how many seconds ago the player last started a quest, by the device's clock.
    /// The number is below 1 if they have never started it. Observers aren't notified as time passes.
    static constexpr const char* QUEST_AGES = "story_quest_ages";
    static constexpr const char* CHOICES = "story_quest_choices";
    static constexpr const char* STAGES_STARTED = "story_quest_stages_started";
    static constexpr const char* STAGES_COMPLETED = "story_quest_stages_completed";
    static constexpr const char* STAGES_FAILED = "story_quest_stages_failed";
    /// This isn't a prerequisite group, so it can't be used in prerequisites. It is the name that the observers of
    /// `PrerequisiteService::GlobalObserve` receive when a quest instance changes.
    static constexpr const char* QUEST_STATES = "story_quest_states";
};

/// Registers the prerequisite groups, and makes sure that their observers are notified when the store changes.
void SetUpStoryQuestPrerequisites(StoryQuestStore& store);

} // namespace Pellory
