#include "engine/data/type_registry.h"
#include "engine/tween/tween.h"
#include "game/common/ui/awaited_list.h"
#include "game/common/ui/cell_list.h"
#include "game/common/ui/view_widget_populator.h"
#include "game/events/model/competitions/competition_instance_extension.h"
#include "game/events/model/competitions/competition_service.h"
#include "game/events/model/competitions/competition_store.h"
#include "game/events/records/competition_instance.h"
#include "game/events/ui/competitions/competition_display_setting.h"
#include "game/events/ui/competitions/competition_widget_data_factory.h"
#include "runtime/fields.h"
#include "runtime/sort.h"
#include "ui/views/view_layer_pair.h"
#include "ui/views/view_manager.h"
#include "ui/widgets/collections/enhanced_grid_widget.h"

#include <cmath>

namespace Pellory {
namespace {

/// Lists the visible competitions for which the player has a `UserCompetition`. Scrolls to the first one with rewards
/// to collect, until the player scrolls away from it.
class CompetitionListPopulator final : public ViewWidgetPopulator {
public:
    static void Describe(Fields<CompetitionListPopulator>& fields);

    /// Returns the identifier of the cell for the instance's current phase.
    static const char* GetCellIdentifier(const CompetitionInstance& instance);

protected:
    void RuntimeInitialize() override;
    void DesignerInitialize() override;
    void StartRuntimePopulating() override;
    void StopRuntimePopulating() override;

private:
    void FetchContests();
    void OnDataUpdate();
    DictionaryRef CardOf(const Ref<CompetitionInstance>& instance, const Ref<UserCompetition>& userCompetition) const;
    void OnViewDetailClicked(int64_t competitionInstanceId);

    void OnDidTransition(TransitionType transition);
    void OnAfterGridReload();
    void OnScrolled(Vector2 normalizedPosition, float position);
    void ScrollToCollectableCell();

    AwaitedList listStatus{*this, widgetData};
    Ref<CompetitionDisplaySetting> settings;
    Handle<EnhancedGridWidget> gridWidget;
    ViewLayerPair competitionDetailView;
    /// In previews, which have no rewards to collect, the button for collecting rewards opens this view.
    ViewLayerPair collectedRewardView;
    /// The list scrolls by itself to the first competition with rewards to collect, until the player scrolls farther
    /// away from it than this distance.
    float maxDistanceForAutoscroll = 100;
    Ease scrollTweenType = Ease::Linear;
    float scrollTweenTime = 0.25f;

    std::optional<int> firstCollectableCardIndex;
    bool autoscrollEnabled = false;
    std::optional<float> lastAutoscrollPosition;
    bool wasAtStart = true;
};

using Instances = CompetitionInstanceExtension;

/// Returns the visible instances for which the player has a `UserCompetition`, in the order in which they are shown.
std::vector<Ref<CompetitionInstance>> VisibleInstances() {
    std::vector<Ref<CompetitionInstance>> instances = CompetitionStore::Instance().competitionInstances.Values();
    std::erase_if(instances, [](const Ref<CompetitionInstance>& instance) {
        return !Instances::IsVisible(*instance) || !Instances::GetUserCompetition(*instance) ||
               !Instances::GetCompetition(*instance);
    });
    Sort(instances, [](const auto& a, const auto& b) { return Instances::Compare(*a, *b); });
    return instances;
}

} // namespace

void CompetitionListPopulator::Describe(Fields<CompetitionListPopulator>& fields) {
    using Self = CompetitionListPopulator;
    fields.Inherit<ViewWidgetPopulator>()
        .Add("settings", &Self::settings)
        .Add("gridWidget", &Self::gridWidget)
        .Add("competitionDetailView", &Self::competitionDetailView)
        .Add("collectedRewardView", &Self::collectedRewardView)
        .Add("awayFromAutoscrollThreshold", &Self::maxDistanceForAutoscroll)
        .Add("scrollTweenType", &Self::scrollTweenType)
        .Add("scrollTweenTime", &Self::scrollTweenTime);
}

const char* CompetitionListPopulator::GetCellIdentifier(const CompetitionInstance& instance) {
    if (Instances::HasEnded(instance))
        return "past";
    return Instances::HasStarted(instance) ? "active" : "upcoming";
}

void CompetitionListPopulator::RuntimeInitialize() {
    widgetData["page_title"] = LocalizedString("Contests");
    AddCallback("on_view_detail_clicked", &CompetitionListPopulator::OnViewDetailClicked);
    AddCallback("on_collect_rewards_clicked", CompetitionWidgetDataFactory::GetCollectRewardsHandler());
    AddCallback("on_before_grid_reload", [this] { wasAtStart = gridWidget->Scroller().ScrollPosition() <= 0; });
    AddCallback("on_after_grid_reload", [this] { OnAfterGridReload(); });
    GetViewController()->AddDidTransitionEventListener({this, &CompetitionListPopulator::OnDidTransition});
}

void CompetitionListPopulator::DesignerInitialize() {
    ViewWidgetPopulator::DesignerInitialize();
    AddCallback("on_view_detail_clicked", [this] { OnViewDetailClicked(/*competitionInstanceId=*/-1); });
    AddCallback("on_collect_rewards_clicked", [this] { ViewManager::Instance().PresentView(collectedRewardView); });
}

void CompetitionListPopulator::StartRuntimePopulating() {
    CompetitionStore& store = CompetitionStore::Instance();
    gridWidget->Scroller().onScrolled.Add({this, &CompetitionListPopulator::OnScrolled});
    FetchContests();
    CallNowAndOnChange(&CompetitionListPopulator::OnDataUpdate, store.competitionInstances, store.competitionProgresses,
                       CompetitionService::GetCompetitionPhaseObservable());
}

void CompetitionListPopulator::FetchContests() {
    const auto call = listStatus.TrackCall(/*repeatAfterFailure=*/{this, &CompetitionListPopulator::FetchContests});
    CompetitionService::Poll({this, call.OnSuccess()}, {this, call.OnFailure()});
}

void CompetitionListPopulator::StopRuntimePopulating() {
    if (gridWidget)
        gridWidget->Scroller().onScrolled.Remove({this, &CompetitionListPopulator::OnScrolled});
}

void CompetitionListPopulator::OnDataUpdate() {
    const CellList cards;
    firstCollectableCardIndex.reset();
    for (const Ref<CompetitionInstance>& instance : VisibleInstances()) {
        const Ref<UserCompetition> userCompetition = Instances::GetUserCompetition(*instance);
        if (!firstCollectableCardIndex && UserCompetitionExtension::CanCollect(*userCompetition))
            firstCollectableCardIndex = cards.Count();
        cards.Add(GetCellIdentifier(*instance), CardOf(instance, userCompetition));
    }
    widgetData["competition_list"] = cards;
    listStatus.SetIsEmpty(cards.IsEmpty());
}

DictionaryRef CompetitionListPopulator::CardOf(const Ref<CompetitionInstance>& instance,
                                               const Ref<UserCompetition>& userCompetition) const {
    const auto rewardData = UserCompetitionExtension::GetParticipantRewardData(*userCompetition);
    const DictionaryRef card{
        {"data_identifier", ToText(instance->instanceId)},
        {"tier_list", CompetitionWidgetDataFactory::PopulateUserCompetitionFixedLevels(userCompetition, rewardData)}};
    CompetitionWidgetDataFactory::PopulateCompetitionInstance(card, instance, userCompetition, rewardData, *settings);
    return card;
}

void CompetitionListPopulator::OnViewDetailClicked(int64_t competitionInstanceId) {
    ViewManager::Instance().PresentView(competitionDetailView, {competitionInstanceId, /*unused=*/true});
}

void CompetitionListPopulator::OnDidTransition(TransitionType transition) {
    if (transition == TransitionType::Present) {
        autoscrollEnabled = true;
        ScrollToCollectableCell();
    } else if (transition == TransitionType::Dismiss) {
        autoscrollEnabled = false;
    }
}

void CompetitionListPopulator::OnScrolled(Vector2, float position) {
    if (autoscrollEnabled && lastAutoscrollPosition && !gridWidget->Scroller().IsTweening())
        autoscrollEnabled = std::abs(position - *lastAutoscrollPosition) <= maxDistanceForAutoscroll;
}

void CompetitionListPopulator::OnAfterGridReload() {
    // Scrolls back to the start of the list if it was visible before. A competition that has just begun is now the
    // first one in the list, and the player should see it.
    if (wasAtStart)
        gridWidget->Scroller().SetScrollPosition(0);
    ScrollToCollectableCell();
}

void CompetitionListPopulator::ScrollToCollectableCell() {
    // Does nothing if the grid has no cell yet for the competition to which it should scroll. This function is called
    // again when the grid has reloaded.
    if (!autoscrollEnabled || !firstCollectableCardIndex ||
        *firstCollectableCardIndex >= gridWidget->DataList().Count())
        return;
    const Callback<> onComplete{this, [this] { lastAutoscrollPosition = gridWidget->Scroller().ScrollPosition(); }};
    // Places the cell at the end of the visible part of the list, or as near to it as the list can scroll.
    gridWidget->JumpToDataIndex(*firstCollectableCardIndex, {.scrollerOffset = 1,
                                                             .cellOffset = 1,
                                                             .useSpacing = true,
                                                             .ease = scrollTweenType,
                                                             .seconds = scrollTweenTime,
                                                             .onComplete = onComplete});
}

const Registration competitionListPopulator([](TypeRegistry& types) { types.Add<CompetitionListPopulator>(); });

} // namespace Pellory
