#include "game/story/ui/quests/story_quest_cheat_provider.h"

#include "engine/data/type_registry.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/story/model/quests/story_quest_extension.h"
#include "game/story/model/quests/story_quest_store.h"
#include "game/story/model/quests/story_quest_store_utils.h"
#include "game/story/model/quests/story_quest_utils.h"
#include "runtime/sort.h"
#include "runtime/text.h"

namespace Pellory {
namespace {

/// Maps each line of the selection list to the arguments of the cheat command: the id of a quest and, for some lines,
/// the id of one of its stages. If a line has a "/", the part before it names the quest.
using Options = Dictionary<std::string, std::string>;

Ref<StoryQuestStage> StageOf(std::optional<int> id) {
    return id ? TechTreeStore::Tables().storyQuestStages[*id] : nullptr;
}

/// Returns the stage that follows after a success. For a choice, returns the first existing stage to which one of the
/// options leads. Null if there is none.
Ref<StoryQuestStage> FindNextStage(const StoryQuestStage& stage) {
    if (stage.successNextStageId)
        return StageOf(stage.successNextStageId);
    if (const auto* choiceStage = dynamic_cast<const StoryQuestChoiceStage*>(&stage)) {
        for (const Ref<StoryQuestStageChoice>& choice : choiceStage->choices) {
            if (const Ref<StoryQuestStage> next = StageOf(choice->successNextStageId))
                return next;
        }
    }
    return nullptr;
}

Ref<StoryQuestStage> FindCurrentStage(const Ref<StoryQuest>& quest) {
    for (const Ref<StoryQuestInstance>& instance : StoryQuestStoreUtils::GetStoryQuestInstances()) {
        if (instance->questId != quest->questId)
            continue;
        if (const Ref<StoryQuestStage> stage = StoryQuestUtils::GetCurrentStage(quest, instance).stage)
            return stage;
    }
    return nullptr;
}

void AddStages(Options& options, const StoryQuest& quest, const std::string& status, Ref<StoryQuestStage> stage) {
    const std::string heading = Format("{0} {1} ---- {2}", quest.title, status, quest.questId);
    // Stops at a stage that is already listed, so that stages that form a circle don't cause an endless loop.
    HashSet<int> listedIds;
    // The tester chooses one of the keys, and its value becomes the arguments of the cheat.
    for (; stage && listedIds.Add(stage->stageId); stage = FindNextStage(*stage))
        options.Set(Format("{0}/{1} ({2}) ---- {3}", heading, stage->title, stage->stageType, stage->stageId),
                    Format("{0} {1}", quest.questId, stage->stageId));
    options.Set(heading + "/Finish Completely ---- NONE", std::to_string(quest.questId));
}

void AddQuest(Options& options, const Ref<StoryQuest>& quest) {
    const auto addWithoutStages = [&](const char* status) {
        options.Set(Format("{0} ({1}) ---- {2}", quest->title, status, quest->questId), std::to_string(quest->questId));
    };
    const Ref<StoryQuestResult> result = StoryQuestStore::Instance().storyQuestResults.Get(quest->questId);
    const uint64_t startedCount = result ? result->startedCount : 0;
    const uint64_t endedCount = result ? result->completedCount + result->failedCount : 0;
    if (startedCount == 0 && !StoryQuestExtension::CanStart(*quest))
        return addWithoutStages("CANT START");
    const bool hasEveryRunEnded = result && startedCount == endedCount;
    if (hasEveryRunEnded)
        return addWithoutStages("COMPLETED");
    // For a running quest, lists only the stages after the current one. If that isn't found, the quest is listed like
    // an unstarted one.
    const bool isRunning = startedCount > endedCount;
    if (const Ref<StoryQuestStage> current = isRunning ? FindCurrentStage(quest) : nullptr)
        AddStages(options, *quest, "(RUNNING)", FindNextStage(*current));
    else
        AddStages(options, *quest, "(UNSTARTED)", StoryQuestExtension::GetStartingStage(*quest));
}

} // namespace

StoryQuestCheatProvider::StoryQuestCheatProvider() {
    argumentHandlers.Add("ChooseStoryQuestAndStage", {this, &StoryQuestCheatProvider::ChooseStoryQuestAndStage});
}

void StoryQuestCheatProvider::ChooseStoryQuestAndStage(const std::string& command, const std::string& placeholder,
                                                       OnCommandUpdated onCommandUpdated) {
    std::vector<Ref<StoryQuest>> quests = StoryQuestStoreUtils::GetStoryQuests().ToVector();
    SortBy(quests, &StoryQuest::title);
    Options options;
    for (const Ref<StoryQuest>& quest : quests)
        AddQuest(options, quest);
    if (uiManager)
        uiManager->ShowStringListSelection(
            "Choose a Quest and Stage!", options.Keys(),
            [=](const std::string& option) { onCommandUpdated(ReplaceAll(command, placeholder, options.Get(option))); },
            /*shouldSplit=*/true, /*shouldSort=*/false);
}

const Registration storyQuestCheatProvider([](TypeRegistry& types) { types.Add<StoryQuestCheatProvider>(); });

} // namespace Pellory
