#pragma once

#include "game/common/badges/abstract_badge_data_source.h"
#include "game/events/model/errands/duration_quest_timers.h"

namespace Pellory {

/// Counts errands of the chosen pools, once errands have unfolded.
class AbstractDurationQuestBadgeDataSource : public AbstractBadgeDataSource {
public:
    static void Describe(Fields<AbstractDurationQuestBadgeDataSource>& fields);

    bool includeCityQuests = true;
    bool includeClanQuests = true;

protected:
    bool CanObserve() const override;
    void Observe() override;
    virtual void OnDurationQuestPacketUpdated() { UpdateBadgeCount(); }

    void SetCounts(int cityCount, int clanCount);
};

/// The errands that could be started.
class DurationQuestAvailableSlotBadgeDataSource : public AbstractDurationQuestBadgeDataSource {
protected:
    void UpdateBadgeCount() override;
};

/// The errands that wait to be collected.
class DurationQuestCollectableBadgeDataSource : public AbstractDurationQuestBadgeDataSource {
public:
    void StopObserving() override;

protected:
    void Observe() override;
    void OnDurationQuestPacketUpdated() override;
    void UpdateBadgeCount() override;

private:
    Routine RecountSoon();
    void ObserveTimers();
    void OnTimerStateChange(TimerState state, const QuestTimerKey& key);

    DurationQuestTimerObservers timerTrackerObservers;
};

/// A mark on a pool's row of the timer menu while its errand has finished or there is something else to do.
class DurationQuestTimerMenuButtonBadgeDataSource : public AbstractBadgeDataSource {
protected:
    explicit DurationQuestTimerMenuButtonBadgeDataSource(QuestType pool) : pool(pool) {}

    void Observe() override;
    void UpdateBadgeCount() override;

    /// Asked while no errand is ongoing.
    virtual bool HasSomethingToDo() const;

private:
    QuestType pool;
};

class CityDurationQuestTimerMenuButtonBadgeDataSource : public DurationQuestTimerMenuButtonBadgeDataSource {
public:
    CityDurationQuestTimerMenuButtonBadgeDataSource()
        : DurationQuestTimerMenuButtonBadgeDataSource(QuestType::CITY_DURATION_QUEST) {}
};

/// Joining a group counts as something to do.
class ClanDurationQuestTimerMenuButtonBadgeDataSource : public DurationQuestTimerMenuButtonBadgeDataSource {
public:
    ClanDurationQuestTimerMenuButtonBadgeDataSource()
        : DurationQuestTimerMenuButtonBadgeDataSource(QuestType::CLAN_DURATION_QUEST) {}

protected:
    void Observe() override;
    bool HasSomethingToDo() const override;
};

} // namespace Pellory
