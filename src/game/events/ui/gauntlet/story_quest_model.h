#pragma once

#include "game/core/util/transactional_observable.h"
#include "game/events/ui/gauntlet/story_quest_stage_model.h"
#include "game/story/records/story_quest.h"

namespace Pellory {

class AbstractTimerTracker;

/// One quest of a gauntlet, with its stages. The player need not have started the quest.
class StoryQuestModel final : public TransactionalObservable<>, public IWidgetDataConvertableModel {
public:
    /// The index of a quest is its number on its day. The bar quest belongs to no day, and has this index instead.
    static constexpr int INVALID_INDEX = -1;

    /// Creates the models of the quest's stages. Logs an error for a stage without tasks, and leaves it out.
    StoryQuestModel(const Ref<StoryQuest>& quest, int index);

    void Update(const StoryQuestInstance& instance);

    int QuestId() const { return quest->questId; }
    const StoryQuest& Quest() const { return *quest; }
    int Index() const { return index; }
    Value IconName() const { return quest->style.Get("icon"); }
    /// The models of the stages, in the order of the table. The keys are stage ids.
    const Dictionary<int, Ref<StoryQuestStageModel>>& Tasks() const { return stageModels; }
    /// Counts down to the end of the quest. Null until `Update` is called.
    const Ref<AbstractTimerTracker>& TimeTracker() const { return timeTracker; }

    bool HasReadyToCollectTasks() const;
    /// Whether any stage of the quest has started.
    bool IsStarted() const;
    bool IsCompleted() const { return isCompleted; }
    /// Whether the quest has ended without being completed.
    bool IsFailed() const { return isFailed; }

    DictionaryRef ToWidgetData(const DictionaryRef& dataTarget) override;

    /// Whether the player has selected this quest to see its tasks.
    bool selected = false;

private:
    Ref<StoryQuest> quest;
    int index;
    Dictionary<int, Ref<StoryQuestStageModel>> stageModels;
    Ref<AbstractTimerTracker> timeTracker;
    bool isCompleted = false;
    bool isFailed = false;
};

} // namespace Pellory
