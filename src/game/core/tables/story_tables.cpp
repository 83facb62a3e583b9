/*
 * Supplies the entries of `TechTreeTable` for story quests, texts, tags, tutorials and several
 * smaller groups, such as store tabs and action records. None of them passes a merge rule.
 */
#include "game/core/tables/tech_tree_table_access.h"

namespace Pellory {

std::vector<TechTreeTable> TechTreeTable::StoryTables() {
    // `strings` is the one entry here whose identifiers differ: `strings` and `generic_strings`.
    // It is also the one table that the constructor of `TechTree` creates.
    return {
        TABLE(storyQuests, "story_quests", "story_quests", "Story Quests"),
        TABLE(storyQuestStages, "story_quest_stages", "story_quest_stages", "Story Quest Stages"),
        TABLE(strings, "strings", "generic_strings", "General Strings"),
        TABLE(tags, "tags", "tags", "Tags"),
        TABLE(storeDisplayTabs, "store_display_tabs", "store_display_tabs", "Store Display Tabs"),
        TABLE(tutorials, "tutorials", "tutorials", "Tutorials"),
        TABLE(unfoldings, "unfoldings", "unfoldings", "Unfoldings"),
        TABLE(storyQuestTabs, "story_quest_tabs", "story_quest_tabs", "Story Quest Tabs"),
        TABLE(actionRecords, "action_records", "action_records", "Action Records"),
        TABLE(checkinRewardTracks, "checkin_reward_tracks", "checkin_reward_tracks", "Checkin Reward Tracks"),
        TABLE(rewardDumps, "reward_dumps", "reward_dumps", "Reward Dumps"),
    };
}

} // namespace Pellory
