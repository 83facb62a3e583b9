#pragma once

#include "game/events/ui/gauntlet/story_quest_model.h"

namespace Pellory {

/// A day of a gauntlet, which has a quest for each of its trials groups.
class GauntletQuestDayModel final : public TransactionalObservable<>, public IWidgetDataConvertableModel {
public:
    static constexpr int FIRST_TRIALS_GROUP = 1;

    static int UiViewIdToIndex(int uiViewId) { return uiViewId % 10; }

    explicit GauntletQuestDayModel(int number) : number(number) {}

    int Number() const { return number; }
    /// By index.
    const std::vector<Ref<StoryQuestModel>>& TrialsGroups() const { return trialsGroups; }
    /// Any of its quests is. The player can open it from then on.
    bool IsStarted() const;

    void AddQuest(const Ref<StoryQuest>& quest);
    /// Ignores the runs of other quests.
    void UpdateQuest(const StoryQuestInstance& instance);
    void SetTrialsGroup(int index);

    ValueDictionary ToWidgetData(const ValueDictionary& dataTarget) override;

    bool selected = false;

private:
    const int number;
    std::vector<Ref<StoryQuestModel>> trialsGroups;
    int trialsGroupIndex = 0;
};

} // namespace Pellory
