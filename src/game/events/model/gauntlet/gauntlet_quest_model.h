#pragma once

#include "game/core/util/transactional_observable.h"
#include "game/events/model/gauntlet/story_quest_model.h"

#include <map>

namespace Pellory {

/// One run of a gauntlet, which its screens observe: the bar quest, whose stages are the milestones, and the quests of
/// each day. The player selects a day, and one of its trials groups.
class GauntletQuestModel final : public TransactionalObservable<> {
public:
    /// The "ui_view_id" of a bar quest. That of any other quest is its day, followed by the index of its trials group.
    enum TabType { None = 0, Bar = 100 };

    static int QuestViewIdToDay(int uiViewId) { return uiViewId / 10; }
    static int UiViewIdToIndex(int uiViewId) { return uiViewId % 10; }

    /// What is not in its place among the days is logged and left out.
    GauntletQuestModel(const StoryQuestInstance& barInstance, const std::vector<Ref<StoryQuest>>& dayQuests);

    /// Takes a run of any of its quests, and ignores others.
    void Update(const StoryQuestInstance& instance);

    /// The run of the bar quest.
    int QuestInstanceId() const { return questInstanceId; }
    const Ref<AbstractTimerTracker>& TimeTracker() const { return barQuest->TimeTracker(); }
    bool IsStarted() const { return barQuest->IsStarted(); }
    bool IsCompleted() const { return barQuest->IsCompleted(); }
    bool IsFailed() const { return barQuest->IsFailed(); }
    /// The hero whose shards the biggest milestone pays, or -1.
    int HeroId() const { return heroId; }
    Value HudIcon() const { return barQuest->Quest().style.Get("hud_icon"); }

    int SelectedDay() const { return selectedDay; }
    int SelectedTrialsGroup() const { return selectedTrialsGroup; }
    /// Also selects the day's first group.
    void SetDay(int number);
    void SetTrialsGroup(int index);

    /// Fills `data` for the gauntlet's dialog.
    void ToWidgetData(const ValueDictionary& data) const;

private:
    static constexpr int FIRST_TRIALS_GROUP = 1;

    /// The quests of a day, by index.
    using Day = std::vector<Ref<StoryQuestModel>>;

    void AddDayQuest(const Ref<StoryQuest>& quest);
    void CheckDays();
    int FindMilestoneHero() const;

    void FillTopBar(const ValueDictionary& data) const;
    void FillProgress(const ValueDictionary& data) const;
    void FillDays(const ValueDictionary& data) const;
    void FillSelectedDay(const ValueDictionary& data) const;

    const int questInstanceId;
    Ref<StoryQuestModel> barQuest;
    std::map<int, Day> days;
    int heroId = -1;
    int selectedDay = 1;
    int selectedTrialsGroup = FIRST_TRIALS_GROUP;
};

} // namespace Pellory
