#pragma once

#include "game/events/ui/gauntlet/gauntlet_quest_day_model.h"
#include "game/events/ui/gauntlet/i_gauntlet_quest_model.h"

#include <map>

namespace Pellory {

/// One run of a gauntlet, an event of several days. It has a bar quest, whose stages are the milestones on the progress
/// bar, and several quests for each day.
class GauntletQuestModel final : public TransactionalObservable<>, public IGauntletQuestModel {
public:
    /// `Bar` is the `StoryQuest::uiViewId` of a bar quest. Any other quest of a gauntlet belongs to one day. Its
    /// `uiViewId` consists of the day and the quest's number on this day, so 21 is the first quest of day 2.
    enum TabType { None = 0, Bar = 100 };

    static int QuestViewIdToDay(int uiViewId) { return uiViewId / 10; }

    /// Creates the days of the gauntlet from `dayQuests`. The `uiViewId` of each quest must consist of a day and the
    /// quest's number on this day, such as 21 for the first quest of day 2. Other quests are left out, and so are days
    /// without a first quest. Both are logged as errors.
    GauntletQuestModel(const StoryQuestInstance& barInstance, const std::vector<Ref<StoryQuest>>& dayQuests);

    void Update(const StoryQuestInstance& barInstance) { barQuest->Update(barInstance); }
    void Update(const std::vector<Ref<StoryQuestInstance>>& dayInstances);

    /// The id of the bar quest's `StoryQuestInstance`.
    int64_t QuestInstanceId() const { return questInstanceId; }

    int HeroId() const override { return heroId; }
    int QuestId() const override { return barQuest->QuestId(); }
    bool IsStarted() const override { return barQuest->IsStarted(); }
    bool IsCompleted() const override { return barQuest->IsCompleted(); }
    bool IsFailed() const override { return barQuest->IsFailed(); }
    const Ref<AbstractTimerTracker>& TimeTracker() const override { return barQuest->TimeTracker(); }
    int SelectedDay() const override { return selectedDay; }
    int SelectedTrialsGroup() const override { return selectedTrialsGroup; }
    Value HudIcon() const override { return barQuest->Quest().style.Get("hud_icon"); }

    void SetDay(int number) override;
    void SetTrialsGroup(int number) override;

    DictionaryRef ToWidgetData(const DictionaryRef& dataTarget) override;

private:
    void AddDayQuest(const Ref<StoryQuest>& quest);
    void RemoveDaysWithoutFirstTrialsGroup();
    int FindMilestoneHero() const;

    void FillTopBar(const DictionaryRef& dataTarget) const;
    void FillProgress(const DictionaryRef& dataTarget) const;
    void FillDays(const DictionaryRef& dataTarget) const;

    const int64_t questInstanceId;
    Ref<StoryQuestModel> barQuest;
    std::map<int, Ref<GauntletQuestDayModel>> days;
    int heroId = -1;
    int selectedDay = 0;
    int selectedTrialsGroup = 0;
};

} // namespace Pellory
