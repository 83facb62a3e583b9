#pragma once

#include "game/core/util/transactional_observable.h"
#include "game/events/ui/gauntlet/story_quest_stage_model.h"
#include "game/story/records/story_quest.h"

namespace Pellory {

class AbstractTimerTracker;

/// One quest of a gauntlet and its stages, whether the player is on it or not.
class StoryQuestModel final : public TransactionalObservable<>, public IWidgetDataConvertableModel {
public:
    /// The index of the bar quest, which is in no trials group.
    static constexpr int INVALID_INDEX = -1;

    /// A stage without tasks is logged and left out.
    StoryQuestModel(const Ref<StoryQuest>& quest, int index);

    void Update(const StoryQuestInstance& instance);

    int QuestId() const { return quest->questId; }
    const StoryQuest& Quest() const { return *quest; }
    int Index() const { return index; }
    Value IconName() const { return quest->style.Get("icon"); }
    /// By stage id, in the order of the table.
    const Dictionary<int, Ref<StoryQuestStageModel>>& Tasks() const { return tasks; }
    /// Null until the first update.
    const Ref<AbstractTimerTracker>& TimeTracker() const { return timeTracker; }

    bool HasReadyToCollectTasks() const;
    /// Any of its stages is.
    bool IsStarted() const;
    bool IsCompleted() const { return isCompleted; }
    /// It is over without being completed.
    bool IsFailed() const { return isFailed; }

    ValueDictionary ToWidgetData(const ValueDictionary& dataTarget) override;

    /// Its trials group is.
    bool selected = false;

private:
    Ref<StoryQuest> quest;
    int index;
    Dictionary<int, Ref<StoryQuestStageModel>> tasks;
    Ref<AbstractTimerTracker> timeTracker;
    bool isCompleted = false;
    bool isFailed = false;
};

} // namespace Pellory
