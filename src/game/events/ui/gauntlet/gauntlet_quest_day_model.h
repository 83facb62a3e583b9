#pragma once

#include "game/events/ui/gauntlet/story_quest_model.h"

namespace Pellory {

/// One day of a gauntlet, with its quests. The player selects one quest of the day to see its tasks. The code calls
/// these quests trials groups.
class GauntletQuestDayModel final : public TransactionalObservable<>, public IWidgetDataConvertableModel {
public:
    static constexpr int FIRST_TRIALS_GROUP_INDEX = 1;

    static int UiViewIdToIndex(int uiViewId) { return uiViewId % 10; }

    explicit GauntletQuestDayModel(int number) : number(number) {}

    int Number() const { return number; }
    /// The quests of the day, sorted by their index.
    const std::vector<Ref<StoryQuestModel>>& TrialsGroups() const { return trialsGroups; }
    /// Whether any quest of the day has started. Before that, the player can't open the day.
    bool IsStarted() const;

    void AddQuest(const Ref<StoryQuest>& quest);
    /// Updates the quest that the instance belongs to. Does nothing if that quest isn't part of this day.
    void UpdateQuest(const StoryQuestInstance& instance);
    void SetTrialsGroup(int index);

    DictionaryRef ToWidgetData(const DictionaryRef& dataTarget) override;

    bool selected = false;

private:
    const int number;
    std::vector<Ref<StoryQuestModel>> trialsGroups;
    int trialsGroupIndex = 0;
};

} // namespace Pellory
