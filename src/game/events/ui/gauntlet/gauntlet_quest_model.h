#pragma once

#include "game/events/ui/gauntlet/gauntlet_quest_day_model.h"
#include "game/events/ui/gauntlet/i_gauntlet_quest_model.h"

#include <map>

namespace Pellory {

/// One run of a gauntlet: the bar quest, whose stages are the milestones, and the quests of each day.
class GauntletQuestModel final : public TransactionalObservable<>, public IGauntletQuestModel {
public:
    /// The "ui_view_id" of a bar quest. That of any other quest is its day, followed by the index of its trials group.
    enum TabType { None = 0, Bar = 100 };

    static int QuestViewIdToDay(int uiViewId) { return uiViewId / 10; }

    /// What is not in its place among the days is logged and left out.
    GauntletQuestModel(const StoryQuestInstance& barInstance, const std::vector<Ref<StoryQuest>>& dayQuests);

    void Update(const StoryQuestInstance& barInstance) { barQuest->Update(barInstance); }
    void Update(const std::vector<Ref<StoryQuestInstance>>& dayInstances);

    /// The run of the bar quest.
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

    ValueDictionary ToWidgetData(const ValueDictionary& dataTarget) override;

private:
    void AddDayQuest(const Ref<StoryQuest>& quest);
    void CheckDays();
    int FindMilestoneHero() const;

    void FillTopBar(const ValueDictionary& dataTarget) const;
    void FillProgress(const ValueDictionary& dataTarget) const;
    void FillDays(const ValueDictionary& dataTarget) const;

    const int64_t questInstanceId;
    Ref<StoryQuestModel> barQuest;
    std::map<int, Ref<GauntletQuestDayModel>> days;
    int heroId = -1;
    int selectedDay = 0;
    int selectedTrialsGroup = 0;
};

} // namespace Pellory
