#pragma once

#include "game/common/badges/abstract_badge_data_source.h"
#include "game/events/model/errands/duration_quest_timers.h"

namespace Pellory {

/// Base of the badges that count errands: the player's own errands, those of the crew, or both. The count is 0 until
/// errands are unfolded.
class AbstractDurationQuestBadgeDataSource : public AbstractBadgeDataSource {
public:
    static void Describe(Fields<AbstractDurationQuestBadgeDataSource>& fields);

    bool includeCityQuests = true;
    bool includeClanQuests = true;

protected:
    bool CanObserve() const override;
    void Observe() override;
    virtual void OnDurationQuestPacketUpdated() { UpdateBadgeCount(); }

    void SetCountFrom(int cityCount, int clanCount);
};

/// Counts the errands that the player hasn't started. The player's own errands don't count while at least half of the
/// slots for them are in use. The same goes for the errands of the crew.
class DurationQuestAvailableSlotBadgeDataSource : public AbstractDurationQuestBadgeDataSource {
protected:
    void UpdateBadgeCount() override;
};

/// Counts the completed errands whose rewards the player hasn't collected yet.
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

/// Base of the badges for errands in the timer menu. One line of this menu is for the player's own errands, and one for
/// those of the crew. If the badge is shown, the player can do something there, such as collecting rewards.
class DurationQuestTimerMenuButtonBadgeDataSource : public AbstractBadgeDataSource {
protected:
    explicit DurationQuestTimerMenuButtonBadgeDataSource(QuestType questType) : questType(questType) {}

    void Observe() override;
    void UpdateBadgeCount() override;

    /// Returns whether the badge is shown while none of the errands is ongoing.
    virtual bool HasSomethingToDo() const;

private:
    QuestType questType;
};

class CityDurationQuestTimerMenuButtonBadgeDataSource : public DurationQuestTimerMenuButtonBadgeDataSource {
public:
    CityDurationQuestTimerMenuButtonBadgeDataSource()
        : DurationQuestTimerMenuButtonBadgeDataSource(QuestType::CITY_DURATION_QUEST) {}
};

/// The badge for the crew's errands. It can also be shown while the player is in no crew, because they could join one.
class ClanDurationQuestTimerMenuButtonBadgeDataSource : public DurationQuestTimerMenuButtonBadgeDataSource {
public:
    ClanDurationQuestTimerMenuButtonBadgeDataSource()
        : DurationQuestTimerMenuButtonBadgeDataSource(QuestType::CLAN_DURATION_QUEST) {}

protected:
    void Observe() override;
    bool HasSomethingToDo() const override;
};

} // namespace Pellory
