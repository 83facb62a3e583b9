#pragma once

#include "game/common/ui/awaited_list.h"
#include "game/common/ui/tab_metrics_view_populator.h"
#include "game/events/model/competitions/user_competition_extension.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

class TabWidgetDataHelper;
struct CompetitionDisplaySetting;
struct CompetitionLeaderboard;
struct ParticipantContributionLeaderboard;

/// One contest: a face with its details, and one with its leaderboard, to which a crew's contest adds what each member
/// gave. Its argument is the run's id. It closes when the player no longer takes part.
class CompetitionDetailPopulator final : public TabMetricsViewPopulator {
public:
    static void Describe(Fields<CompetitionDetailPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void DesignerInitialize() override;
    void RuntimeSetup(const ValueList& args) override;
    void StartRuntimePopulating() override;

private:
    void FillStructure();
    void OnDataUpdate();

    void ShowDetails() { ShowLeaderboard(false); }
    void ShowLeaderboard(bool isShown);
    void OnViewLeaderboardClicked();
    void LoadLeaderboard();
    void LoadContributions();
    void OnLeaderboardLoaded(const CompetitionLeaderboard& leaderboard);
    void OnContributionsLoaded(const ParticipantContributionLeaderboard& contributions);

    void OnSubmitScore();

    Ref<CompetitionDisplaySetting> settings;
    ViewLayerPair actionGroupSetView;
    ViewLayerPair rewardListView;
    /// Stands for the rewards in a preview.
    ViewLayerPair collectedRewardView;
    ViewLayerPair submitScoreView;
    ViewLayerPair profileMiniView;

    int64_t competitionInstanceId = 0;
    // Null until the view starts, and once the contest has gone.
    Ref<Competition> competition;
    Ref<UserCompetition> userCompetition;

    ValueList detailCells;
    const ValueDictionary leaderboardContents;
    const ValueDictionary contributionContents;
    AwaitedList leaderboardList{*this, leaderboardContents};
    AwaitedList contributionList{*this, contributionContents};
    Ref<TabWidgetDataHelper> leaderboardTabData;
    Ref<TabWidgetDataHelper> contributionTabData;
};

} // namespace Pellory
