#include "engine/data/type_registry.h"
#include "game/common/ui/awaited_list.h"
#include "game/common/ui/tab_metrics_view_populator.h"
#include "game/common/ui/widgets/tab_widget_data_helper.h"
#include "game/events/model/competitions/competition_api.h"
#include "game/events/model/competitions/competition_extension.h"
#include "game/events/model/competitions/competition_instance_extension.h"
#include "game/events/model/competitions/competition_service.h"
#include "game/events/model/competitions/competition_store.h"
#include "game/events/model/competitions/user_competition_extension.h"
#include "game/events/ui/competitions/competition_detail_widget_data_factory.h"
#include "game/events/ui/competitions/competition_display_setting.h"
#include "game/profile/ui/profile_mini_populator.h"
#include "runtime/fields.h"
#include "ui/views/view_layer_pair.h"
#include "ui/views/view_manager.h"

#include <algorithm>
#include <functional>

namespace Pellory {
namespace {

/// Shows the details of one competition instance, or its leaderboard. The argument is the instance id. For a
/// competition between crews, a second leaderboard shows how much each crew member has contributed.
class CompetitionDetailPopulator final : public TabMetricsViewPopulator {
public:
    static void Describe(Fields<CompetitionDetailPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void DesignerInitialize() override;
    void RuntimeSetup(const ListRef& args) override;
    void StartRuntimePopulating() override;

private:
    bool AreGroupsCompeting() const;
    void FillVisibility();
    void OnDataUpdate();

    void ShowDetails() { ShowLeaderboard(/*isShown=*/false); }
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
    /// In previews, which have no rewards to collect, the button for collecting rewards opens this view.
    ViewLayerPair collectedRewardView;
    ViewLayerPair submitScoreView;
    ViewLayerPair profileMiniView;

    int64_t competitionInstanceId = 0;
    // This and the next field are null until the view starts. They become null again when the competition is removed.
    Ref<Competition> competition;
    Ref<UserCompetition> userCompetition;

    ListRef detailCells;
    const DictionaryRef leaderboardContents;
    const DictionaryRef contributionContents;
    AwaitedList leaderboardStatus{*this, leaderboardContents};
    AwaitedList contributionStatus{*this, contributionContents};
    Ref<TabWidgetDataHelper> leaderboardTabData;
    Ref<TabWidgetDataHelper> contributionTabData;
};

using Factory = CompetitionWidgetDataFactory;

constexpr const char* tabAddress = "UI/Layouts/Leaderboard/Cells/TabWidget_Leaderboard";

/// Fills the tab with all entries of a leaderboard.
template <class Row>
void FillTab(TabWidgetDataHelper& tab, AwaitedList& listStatus, const std::vector<Ref<Row>>& rows, bool Row::* isOwn,
             DictionaryRef (*buildRow)(const Row&)) {
    tab.ClearContentList();
    listStatus.SetIsEmpty(rows.empty());
    // Repeats the entry of the player, or of their crew, at the top.
    const auto ownRow = std::ranges::find_if(rows, [&](const Ref<Row>& row) { return std::invoke(isOwn, *row); });
    if (ownRow != rows.end())
        tab.AddContentListItem(buildRow(**ownRow));
    for (const Ref<Row>& row : rows)
        tab.AddContentListItem(buildRow(*row));
}

} // namespace

void CompetitionDetailPopulator::Describe(Fields<CompetitionDetailPopulator>& fields) {
    using Self = CompetitionDetailPopulator;
    fields.Inherit<TabMetricsViewPopulator>()
        .Add("settings", &Self::settings)
        .Add("actionGroupSetView", &Self::actionGroupSetView)
        .Add("rewardListView", &Self::rewardListView)
        .Add("collectedRewardView", &Self::collectedRewardView)
        .Add("submitScoreView", &Self::submitScoreView)
        .Add("profileMiniView", &Self::profileMiniView);
}

void CompetitionDetailPopulator::RuntimeInitialize() {
    using Self = CompetitionDetailPopulator;
    TabMetricsViewPopulator::RuntimeInitialize();
    leaderboardTabData = New<TabWidgetDataHelper>(
        LocalizedString("City"),
        TabOptions{.pageAddress = "UI/Layouts/Competition/cells/TabPageWidget_WorldLeaderboard",
                   .tabAddress = tabAddress,
                   .listKey = "leaderboard_list",
                   .contents = leaderboardContents});
    contributionTabData = New<TabWidgetDataHelper>(
        LocalizedString("My Crew"),
        TabOptions{.pageAddress = "UI/Layouts/Competition/cells/TabPageWidget_CrewContributionsLeaderboard",
                   .tabAddress = tabAddress,
                   .listKey = "crew_contribution_list",
                   .contents = contributionContents});
    const ListRef tabs{leaderboardTabData->GetWidgetData(), contributionTabData->GetWidgetData()};
    UpdateTabData(tabs); // For the metrics.
    widgetData["page_title"] = LocalizedString("Contest Details");
    widgetData["detail_cells"] = detailCells;
    widgetData["leaderboard_tabs"] = tabs;

    AddCallback("on_view_detail_clicked", &Self::ShowDetails);
    AddCallback("on_view_leaderboard_clicked", &Self::OnViewLeaderboardClicked);
    AddCallback("on_view_rewards_clicked",
                [this] { ViewManager::Instance().PresentView(rewardListView, {competitionInstanceId}); });
    AddCallback("on_view_actions_clicked",
                [this](const ListRef& args) { ViewManager::Instance().PresentView(actionGroupSetView, args); });
    AddCallback("on_submit_score", &Self::OnSubmitScore);
    AddCallback("on_collect_rewards_clicked", Factory::GetCollectRewardsHandler());
    AddCallback("on_avatar_clicked", [this](int /*avatarId*/, const Ref<User>& user) {
        ViewManager::Instance().PresentView(profileMiniView, ProfileMiniPopulator::BuildArgs(user));
    });
}

void CompetitionDetailPopulator::DesignerInitialize() {
    TabMetricsViewPopulator::DesignerInitialize();
    // In previews, most buttons only open views.
    const auto presentViewOn = [this](const char* callback, const ViewLayerPair& view, const ListRef& args = {}) {
        // `view` refers to a field of this object, so the callback can keep the reference.
        AddCallback(callback, [&view, args] { ViewManager::Instance().PresentView(view, args); });
    };
    presentViewOn("on_view_rewards_clicked", rewardListView, {/*competitionInstanceId=*/-1});
    presentViewOn("on_view_actions_clicked", actionGroupSetView);
    presentViewOn("on_submit_score", submitScoreView);
    presentViewOn("on_collect_rewards_clicked", collectedRewardView);
    presentViewOn("on_avatar_clicked", profileMiniView);
    AddCallback("on_view_detail_clicked", &CompetitionDetailPopulator::ShowDetails);
    AddCallback("on_view_leaderboard_clicked", [this] { ShowLeaderboard(/*isShown=*/true); });
}

void CompetitionDetailPopulator::RuntimeSetup(const ListRef& args) {
    ReadArguments(args, competitionInstanceId);
    // Makes the lists ignore answers that are still on their way, because these may be about another competition.
    leaderboardStatus.Reset();
    contributionStatus.Reset();
    ShowDetails();
}

void CompetitionDetailPopulator::StartRuntimePopulating() {
    CompetitionStore& store = CompetitionStore::Instance();
    CallNowAndOnChange(
        &CompetitionDetailPopulator::OnDataUpdate, KeyIn(store.competitionInstances, competitionInstanceId),
        KeyIn(store.competitionProgresses, competitionInstanceId), CompetitionService::GetCompetitionPhaseObservable());
}

void CompetitionDetailPopulator::OnDataUpdate() {
    userCompetition = CompetitionStore::Instance().competitionProgresses.Get(competitionInstanceId);
    competition = userCompetition ? UserCompetitionExtension::GetCompetition(*userCompetition) : nullptr;
    if (!competition) {
        // Stops the lists from requesting their data again after a failure, because there is no competition any more.
        leaderboardStatus.Reset();
        contributionStatus.Reset();
        return DismissView();
    }
    // Fills a separate dictionary, because some cells get a copy of the data. A copy of `widgetData` would also contain
    // the list of the cells, and so the cell would contain itself.
    const DictionaryRef data;
    CompetitionDetailWidgetDataFactory::Populate(
        data, detailCells, *competition, UserCompetitionExtension::GetCompetitionInstance(*userCompetition),
        userCompetition, UserCompetitionExtension::GetParticipantRewardData(*userCompetition), *settings);
    for (const auto& [key, value] : data)
        widgetData.Set(key, value);
    FillVisibility();
}

bool CompetitionDetailPopulator::AreGroupsCompeting() const {
    const Ref<CompetitionProperties>& properties = competition->properties;
    return properties && CompetitionPropertiesExtension::IsParticipantTypeGroup(*properties);
}

void CompetitionDetailPopulator::FillVisibility() {
    const Ref<CompetitionProperties>& properties = competition->properties;
    const bool areGroupsCompeting = AreGroupsCompeting();
    leaderboardContents["is_own_participant_visible"] = !areGroupsCompeting;
    leaderboardContents["is_own_group_participant_visible"] = areGroupsCompeting;
    widgetData["is_leaderboard_tabs_visible"] = areGroupsCompeting;
    // The footer has buttons to see the leaderboards, to submit a score, and to unlock the rewards.
    widgetData["is_footer_visible"] = areGroupsCompeting || CompetitionExtension::HasLeaderboards(competition) ||
                                      (properties && CompetitionPropertiesExtension::CanSubmitScore(*properties)) ||
                                      UserCompetitionExtension::CanUnlock(*userCompetition);
}

void CompetitionDetailPopulator::ShowLeaderboard(bool isShown) {
    widgetData["is_leaderboard_visible"] = isShown;
    widgetData["is_detail_visible"] = !isShown;
    SetDirty();
}

void CompetitionDetailPopulator::OnViewLeaderboardClicked() {
    if (!CompetitionExtension::HasLeaderboards(competition))
        return ShowDetails();
    ShowLeaderboard(/*isShown=*/true);
    LoadContributions();
    LoadLeaderboard();
}

void CompetitionDetailPopulator::LoadLeaderboard() {
    const auto onLoaded = [this](const Ref<CompetitionAPI::LeaderboardResponse>& answer) {
        // If the answer has no leaderboard, the list keeps its entries.
        if (answer->response)
            OnLeaderboardLoaded(*answer->response);
    };
    const Ref<CompetitionLeaderboardType>& type = competition->properties->leaderboards.front();
    const auto call =
        leaderboardStatus.TrackCall(/*repeatAfterFailure=*/{this, &CompetitionDetailPopulator::LoadLeaderboard});
    CompetitionAPI::GetLeaderboard(userCompetition->competitionInstanceId, userCompetition->classId,
                                   userCompetition->divisionId, static_cast<int>(type->type),
                                   {this, call.OnSuccess(onLoaded)}, {this, call.OnFailure()}, /*retry=*/true);
}

void CompetitionDetailPopulator::LoadContributions() {
    // Shows no contributions if the player doesn't take part in the competition, for example because they have no crew.
    if (!userCompetition->participantId)
        return OnContributionsLoaded(*New<ParticipantContributionLeaderboard>());
    const auto onLoaded = [this](const Ref<ParticipantContributionLeaderboard>& answer) {
        OnContributionsLoaded(*answer);
    };
    const auto call =
        contributionStatus.TrackCall(/*repeatAfterFailure=*/{this, &CompetitionDetailPopulator::LoadContributions});
    CompetitionAPI::GetParticipantContributions(userCompetition->competitionInstanceId, *userCompetition->participantId,
                                                static_cast<int>(ParticipantContributionScopeType::USER),
                                                {this, call.OnSuccess(onLoaded)}, {this, call.OnFailure()},
                                                /*retry=*/true);
}

void CompetitionDetailPopulator::OnLeaderboardLoaded(const CompetitionLeaderboard& leaderboard) {
    // Ignores an answer that arrives after the view has closed.
    if (IsDestroyed())
        return;
    FillTab(*leaderboardTabData, leaderboardStatus, leaderboard.leaderboard,
            /*isOwn=*/&CompetitionLeaderboardParticipant::isOwnParticipant,
            AreGroupsCompeting() ? &Factory::GetGroupCompetitionParticipantLeaderboardData
                                 : &Factory::GetCompetitionParticipantLeaderboardData);
}

void CompetitionDetailPopulator::OnContributionsLoaded(const ParticipantContributionLeaderboard& contributions) {
    FillTab(*contributionTabData, contributionStatus, contributions.leaderboard,
            /*isOwn=*/&ParticipantContributionLeaderboardItem::isOwnContribution,
            &Factory::GetParticipantContributionLeaderboardData);
}

void CompetitionDetailPopulator::OnSubmitScore() {
    if (!competition || !competition->properties ||
        !CompetitionPropertiesExtension::CanSubmitScore(*competition->properties))
        throw NotImplementedError("This competition takes no submitted scores");
    ViewManager::Instance().PresentView(submitScoreView, {userCompetition});
}

const Registration competitionDetailPopulator([](TypeRegistry& types) { types.Add<CompetitionDetailPopulator>(); });

} // namespace Pellory
