/*
 * Declares a dialog whose two tabs are values of the same `Tab` struct, set up with different
 * quest types and timers. Methods that work on one tab take it as a parameter, so both share the
 * same code. Errands that are still awaited and the observers of errand timers are tracked per
 * dialog, not per tab.
 */
#pragma once

#include "foundation/localization/localized_string.h"
#include "game/common/ui/awaited_list.h"
#include "game/common/ui/tab_metrics_view_populator.h"
#include "game/events/model/errands/duration_quest_timers.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

// The members hold these types only through `Ref`, so declarations are enough here.
struct RewardedVideoDisplaySetting;
class TabWidgetDataHelper;

/// The errands: a tab for the player's own, and one for the crew's, which invites a player without a crew to join one.
/// Its argument is the `DurationQuestListTab` to open on.
class DurationQuestListViewPopulator final : public TabMetricsViewPopulator {
public:
    static void Describe(Fields<DurationQuestListViewPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ValueList& args) override;
    void StartRuntimePopulating() override;
    void StopRuntimePopulating() override;

private:
    struct Tab {
        QuestType pool;
        TimerType refreshTimer;
        ValueDictionary contents{};
        Ref<TabWidgetDataHelper> helper{};
    };

    void AddTab(Tab& tab, const LocalizedString& title);
    void FetchMissing();
    void Refill();
    void FillQuestTab(const Tab& tab);
    void FillJoinGroupTab(const Tab& tab) const;

    void OnDurationQuestTimerStateChanged(TimerState state, const QuestTimerKey& key);
    Routine RefillSoon();
    void OnRefreshWithRewardedVideo(QuestType pool);

    std::string tabPrefab;
    std::string defaultTabPagePrefab;
    std::string joinGroupTabPagePrefab;
    ViewLayerPair durationQuestRarityInfoViewPair;
    Ref<RewardedVideoDisplaySetting> rewardedVideoDisplaySetting;

    // The quest type and the timer type of a tab have to belong together, or the tab would show
    // the countdown of the other one.
    Tab cityTabWidgetData{QuestType::CITY_DURATION_QUEST, TimerType::QUESTING_CITY_DURATION_QUEST_REFRESH};
    Tab clanTabWidgetData{QuestType::CLAN_DURATION_QUEST, TimerType::QUESTING_CLAN_DURATION_QUEST_REFRESH};
    AwaitedList lists{*this};
    DurationQuestTimerObservers timerTrackerObservers;
};

} // namespace Pellory
