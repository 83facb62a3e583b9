/*
 * Measures how long the open quest list takes to refresh, for 200 and for 2000 quests. The quests
 * and their stage are installed as tables, and a message then delivers the instances of those that
 * are running. After the dialog has had time to open, each iteration populates the list again and
 * runs one frame.
 */
#include "benchmarks/benchmarked_game.h"
#include "engine/assets/assets.h"
#include "engine/frame/frame_loop.h"
#include "engine/scene/scene_manager.h"
#include "game/common/pellory_view_constants.h"
#include "game/core/tables/tech_tree.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/story/model/quests/story_quest_store.h"
#include "game/story/ui/quests/task_view_populator.h"
#include "runtime/clock.h"
#include "ui/views/view_manager.h"

#include <benchmark/benchmark.h>

namespace Pellory {
namespace {

/// Gives the player quests. Half of them are running, and the other half are on offer. The player has already looked at
/// all of them.
void ReceiveQuests(BenchmarkedGame& game, int count) {
    Dictionary<int, Ref<StoryQuest>> quests;
    // All quests share this single stage, which they name as their starting stage.
    const auto stage = FromJson<Ref<StoryQuestStage>>(R"({
        "stage_id": 1, "stage_type": "TASK", "ui_view": "STORY QUEST", "title": "Tidy Up",
        "tasks": [{"task_id": 1, "title": "Sweep", "required": true, "amount": 5}]})");
    const DictionaryRef instances, stageInstances;
    for (int id = 1; id <= count; ++id) {
        quests.Set(id, FromJson<Ref<StoryQuest>>(Format(R"({{"quest_id": {0}, "active": true, "entity_type": "USER",
            "tab_id": 1, "ui_view": "STORY QUEST", "starting_stage_id": 1, "title": "Spring Cleaning"}})",
                                                        id)));
        StoryQuestStore::Instance().viewedStoryQuestIds.Put(id, std::nullopt, true);
        // Quests with even ids get no instance and are therefore only on offer. Of 200 quests, the
        // 100 with odd ids are running.
        if (id % 2 == 0)
            continue;
        const std::string key = std::to_string(id);
        // The quest, its instance and its stage instance all use the same number. Quest 7 has
        // instance 7, whose stage instance 7 refers to stage 1.
        instances.Set(key, DictionaryRef{{"instance_id", id}, {"quest_id", id}, {"stage_instance_id", id}});
        stageInstances.Set(key, DictionaryRef{{"instance_id", id}, {"quest_instance_id", id}, {"stage_id", 1}});
        StoryQuestStore::Instance().viewedStoryQuestInstanceIds.Put(id, true);
    }
    const Ref<TechTree> tables = New<TechTree>();
    // This moves the quests into the tables, so the local dictionary must not be used afterwards.
    tables->storyQuests = std::make_shared<Dictionary<int, Ref<StoryQuest>>>(std::move(quests));
    tables->storyQuestStages =
        std::make_shared<Dictionary<int, Ref<StoryQuestStage>>>(Dictionary<int, Ref<StoryQuestStage>>{{1, stage}});
    tables->storyQuestTabs = std::make_shared<Dictionary<int, Ref<StoryQuestTab>>>(Dictionary<int, Ref<StoryQuestTab>>{
        {1, FromJson<Ref<StoryQuestTab>>(R"({"tab_id": 1, "tab_name": "Story"})")}});
    // The tables come before the message, because the instances refer to quests and stages by id.
    TechTreeStore::Instance().UpdateTechTree(tables);
    game.Receive("story_quests", {{"instances", instances}, {"stage_instances", stageInstances}});
}

/// Measures one refresh of the open list of quests. This includes the widget data and the widgets.
void Refresh(benchmark::State& state) {
    ManualClock clock;
    BenchmarkedGame game;
    Assets::Instantiate("Common/Interface");
    ReceiveQuests(game, static_cast<int>(state.range()));
    ViewManager::Instance().PresentView(PelloryViewConstants::Instance().viewStoryQuestListDialog);
    // Two seconds of game time for the dialog to open, which aren't measured.
    for (int frame = 0; frame < 120; ++frame) {
        clock.AdvanceSeconds(1.0 / 60);
        FrameLoop::RunFrame();
    }
    const auto view = SceneManager::FindComponent<TaskViewPopulator>();
    for (auto _ : state) {
        // The clock isn't advanced in this loop, so all refreshes happen at the same game time.
        view->PopulateQuests();
        FrameLoop::RunFrame();
    }
    // Checked once after the loop, so that it doesn't add to the measured time. Running quests and
    // those on offer must both be in the list.
    if (view->GetData().Get("task_list").AsList().Count() != state.range())
        state.SkipWithError("The list does not show every quest");
}

BENCHMARK(Refresh)->Name("Story/Refresh")->Arg(200)->Arg(2000)->Unit(benchmark::kMicrosecond);

} // namespace
} // namespace Pellory
