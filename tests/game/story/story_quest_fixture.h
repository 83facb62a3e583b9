#pragma once

#include "game/core/tables/tech_tree_store.h"
#include "game/story/model/quests/story_quest_store.h"
#include "game/story/records/story_quest.h"
#include "game/story/records/story_quest_stage.h"
#include "tests/game/harness/game_fixture.h"

#include <gmock/gmock.h>

namespace Pellory {

/// Fixture with functions that add quests and their runs. The quests that the tests add have ids from 900 on, which the
/// sample world doesn't use.
class StoryQuestScreenTest : public GameTest {
protected:
    static StoryQuestStore& Store() { return StoryQuestStore::Instance(); }
    static Ref<StoryQuest> Quest(int id) { return TechTreeStore::Tables().storyQuests[id]; }
    static Ref<StoryQuestStage> Stage(int id) { return TechTreeStore::Tables().storyQuestStages[id]; }
    static Ref<StoryQuestInstance> Run(int id) { return Store().storyQuestInstances.Get(id); }
    static Ref<StoryQuestStageInstance> StageRun(int id) { return Store().storyQuestStageInstances.Get(id); }

    void ReceiveQuests(const std::string& quests, const std::string& stages) {
        ReceiveTables(Format(R"({{"story_quests": {{{0}}}, "story_quest_stages": {{{1}}}}})", quests, stages));
    }

    void ReceiveRows(const std::string& members) { Receive(R"({"story_quests": {)" + members + "}}"); }

    /// Adds a run of a quest, which has reached this stage. `id` becomes the id of the quest's run and of the stage's
    /// run.
    void ReceiveRun(int id, int questId, int stageId, const DictionaryRef& stageRun = {},
                    const DictionaryRef& run = {}) {
        const DictionaryRef instance{{"instance_id", id}, {"quest_id", questId}, {"stage_instance_id", id}};
        const DictionaryRef stageInstance{{"instance_id", id}, {"quest_instance_id", id}, {"stage_id", stageId}};
        for (const auto& [key, value] : run)
            instance[key] = value;
        for (const auto& [key, value] : stageRun)
            stageInstance[key] = value;
        const std::string key = std::to_string(id);
        Receive(
            DictionaryRef{{"story_quests", DictionaryRef{{"instances", DictionaryRef{{key, instance}}},
                                                         {"stage_instances", DictionaryRef{{key, stageInstance}}}}}});
    }
};

} // namespace Pellory
