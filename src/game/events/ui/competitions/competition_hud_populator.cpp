/*
 * Chooses which of the player's competitions the HUD widget shows and moves on to the next one as
 * the seconds pass. A change in the progress store or in a competition's phase rebuilds two sorted
 * lists, one with everything that may be shown and one with the collectable part of it. The index
 * and the seconds counter refer to whichever list is displayed, so a rebuild sets them together
 * with the lists before it fills the widget. Ticks leave the lists alone and only advance the
 * counter or the index.
 */
#include "engine/data/type_registry.h"
#include "game/common/timers/timer_observations.h"
#include "game/common/unfolding/unfolding_service.h"
#include "game/common/unfolding/unfolding_store.h"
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
#include "ui/widgets/on_enable_widget_populator.h"

#include <algorithm>

namespace Pellory {
namespace {

/// Shows competitions on the HUD, one at a time and each for a while. If there are competitions whose rewards the
/// player can collect, it shows only these.
class CompetitionHudPopulator final : public OnEnableWidgetPopulator {
public:
    static void Describe(Fields<CompetitionHudPopulator>& fields);

protected:
    void RegisterCallbacks() override;
    void DesignerInitialize() override;
    void StartRuntimePopulating() override;

private:
    using UserCompetitions = std::vector<Ref<UserCompetition>>;

    bool ShouldDisplayUserCompetition(const UserCompetition& userCompetition) const;
    int CompareUserCompetitions(const UserCompetition& a, const UserCompetition& b) const;
    // The result refers to one of the two member lists, so its content changes with the next
    // rebuild.
    const UserCompetitions& DisplayedUserCompetitions() const;

    void OnUserCompetitionsUpdate();
    void OnUnfold();
    void OnTickUpdate();
    void PopulateCurrentUserCompetition();

    Ref<CompetitionDisplaySetting> competitionSettings;
    ViewLayerPair competitionListViewLayerPair;
    /// In previews, which have no rewards to collect, the button for collecting rewards opens this view.
    ViewLayerPair collectedRewardViewLayerPair;

    // Contains only entries that passed `ShouldDisplayUserCompetition`, sorted with
    // `CompareUserCompetitions`.
    UserCompetitions allUserCompetitions;
    // A subset of `allUserCompetitions` in the same order. While it is empty, the HUD falls back
    // to the full list.
    UserCompetitions collectableUserCompetitions;
    /// An index in the list that `DisplayedUserCompetitions` returns.
    int currentUserCompetitionIndex = 0;
    // Counts ticks, and starts again at 0 after each switch and after each rebuild of the lists.
    int secondsSinceLastSwitch = 0;
};

} // namespace

void CompetitionHudPopulator::Describe(Fields<CompetitionHudPopulator>& fields) {
    using Self = CompetitionHudPopulator;
    // The keys differ from the member names, for example `listView` for
    // `competitionListViewLayerPair`, so a search for one does not find the other.
    fields.Inherit<OnEnableWidgetPopulator>()
        .Add("settings", &Self::competitionSettings)
        .Add("listView", &Self::competitionListViewLayerPair)
        .Add("collectedRewardView", &Self::collectedRewardViewLayerPair);
}

void CompetitionHudPopulator::RegisterCallbacks() {
    AddCallback("on_view_competition", [this] { ViewManager::Instance().PresentView(competitionListViewLayerPair); });
    AddCallback("on_collect_competition_rewards", CompetitionWidgetDataFactory::GetCollectRewardsHandler());
}

void CompetitionHudPopulator::DesignerInitialize() {
    AddCallback("on_collect_competition_rewards",
                [this] { ViewManager::Instance().PresentView(collectedRewardViewLayerPair); });
}

void CompetitionHudPopulator::StartRuntimePopulating() {
    using Self = CompetitionHudPopulator;
    observations.Observe(TimerObservations::Ticks, {this, &Self::OnTickUpdate});
    // Whether the widget may be displayed depends on this unfolding step, so a change of the step
    // has to refresh the widget even if no competition has changed.
    observations.Observe(KeyIn(UnfoldingStore::Instance().userUnfoldings, UnfoldingStep::COMPETITION_CLIENT),
                         {this, &Self::OnUnfold});
    // The first call fills the widget right away. The phase is observed too because the start or
    // end of a competition changes the filter and the order without a change in the stored
    // progress.
    CallNowAndOnChange(&Self::OnUserCompetitionsUpdate, CompetitionStore::Instance().competitionProgresses,
                       CompetitionService::GetCompetitionPhaseObservable());
}

void CompetitionHudPopulator::OnUnfold() {
    // With an empty store there is nothing to rebuild from, so this polls instead. Progress that
    // arrives later reaches `OnUserCompetitionsUpdate` through the observation set up in
    // `StartRuntimePopulating`.
    if (CompetitionStore::Instance().competitionProgresses.IsEmpty())
        CompetitionService::Poll();
    else
        OnUserCompetitionsUpdate();
}

bool CompetitionHudPopulator::ShouldDisplayUserCompetition(const UserCompetition& userCompetition) const {
    const Ref<CompetitionInstance> instance = UserCompetitionExtension::GetCompetitionInstance(userCompetition);
    // `CompareUserCompetitions` dereferences the instance without a check, so entries without one
    // have to be dropped here, before sorting.
    if (!instance || !CompetitionInstanceExtension::GetCompetition(*instance))
        return false;
    // An ended competition stays on the HUD only while it has something to collect. This has to
    // come before the check of the start, which would also be true for it.
    if (CompetitionInstanceExtension::HasEnded(*instance))
        return UserCompetitionExtension::CanCollect(userCompetition);
    // `IsStartingWithin` is also true after the start.
    return CompetitionInstanceExtension::IsStartingWithin(*instance, competitionSettings->startingWarningDuration);
}

int CompetitionHudPopulator::CompareUserCompetitions(const UserCompetition& a, const UserCompetition& b) const {
    // Smaller keys come first, and false comes before true.
    const auto sortKeyOf = [this](const UserCompetition& userCompetition, const CompetitionInstance& instance) {
        // Tuples are compared from left to right, so a later key matters only if the earlier ones
        // are equal. A collectable competition that is not about to end gives (false, true, ...)
        // and comes before one that ends soon but has nothing to collect, which gives (true,
        // false, ...).
        return std::tuple(
            !UserCompetitionExtension::CanCollect(userCompetition),
            !CompetitionInstanceExtension::IsEndingWithin(instance, competitionSettings->endingWarningDuration),
            !CompetitionInstanceExtension::IsStartingWithin(instance, competitionSettings->startingWarningDuration));
    };
    const Ref<CompetitionInstance> instanceA = UserCompetitionExtension::GetCompetitionInstance(a);
    const Ref<CompetitionInstance> instanceB = UserCompetitionExtension::GetCompetitionInstance(b);
    const int order = Compare(sortKeyOf(a, *instanceA), sortKeyOf(b, *instanceB));
    // Competitions with equal keys fall back to the general order of instances.
    return order != 0 ? order : CompetitionInstanceExtension::Compare(*instanceA, *instanceB);
}

const CompetitionHudPopulator::UserCompetitions& CompetitionHudPopulator::DisplayedUserCompetitions() const {
    return collectableUserCompetitions.empty() ? allUserCompetitions : collectableUserCompetitions;
}

void CompetitionHudPopulator::OnUserCompetitionsUpdate() {
    // This has to be a copy. `DisplayedUserCompetitions` returns a reference to a member list, and
    // both lists are overwritten below, while the old index is only valid for the old content.
    const UserCompetitions previouslyDisplayed = DisplayedUserCompetitions();
    const int64_t shownId =
        previouslyDisplayed.empty()
            ? 0
            : previouslyDisplayed.at(static_cast<size_t>(currentUserCompetitionIndex))->competitionInstanceId;

    allUserCompetitions = CompetitionStore::Instance().competitionProgresses.Values();
    // Filtering comes before sorting because the comparison relies on each entry having an
    // instance.
    std::erase_if(allUserCompetitions,
                  [this](const auto& userCompetition) { return !ShouldDisplayUserCompetition(*userCompetition); });
    Sort(allUserCompetitions, [this](const auto& a, const auto& b) { return CompareUserCompetitions(*a, *b); });
    // Copied after sorting, so the collectable list needs no sorting of its own.
    collectableUserCompetitions = allUserCompetitions;
    std::erase_if(collectableUserCompetitions,
                  [](const auto& userCompetition) { return !UserCompetitionExtension::CanCollect(*userCompetition); });

    // `allUserCompetitions` now contains all competitions that the HUD may show. If the player can collect rewards of
    // some, the HUD shows only these.
    const UserCompetitions& displayed = DisplayedUserCompetitions();
    // Keeps showing the same competition if it is still in the list.
    const auto stillShown = std::ranges::find(displayed, shownId, &UserCompetition::competitionInstanceId);
    // The index is looked up again because the same competition may have moved. If ids 7, 9, 4
    // were displayed with index 1 and the new list is 9, 7, the index becomes 0 and 9 stays
    // visible. If 9 is gone, the HUD starts with the first entry.
    currentUserCompetitionIndex = stillShown == displayed.end() ? 0 : static_cast<int>(stillShown - displayed.begin());
    // The competition gets a full turn after each rebuild, even if it was already shown before.
    secondsSinceLastSwitch = 0;
    PopulateCurrentUserCompetition();
}

void CompetitionHudPopulator::PopulateCurrentUserCompetition() {
    const UserCompetitions& displayed = DisplayedUserCompetitions();
    // The lists are maintained even while the step is not unfolded. Only the display is held back,
    // so `OnUnfold` can show them at once.
    const bool canDisplay = UnfoldingService::IsUnfolded(UnfoldingStep::COMPETITION_CLIENT) && !displayed.empty();
    widgetData["can_display"] = canDisplay;
    if (canDisplay) {
        const Ref<UserCompetition>& shown = displayed.at(static_cast<size_t>(currentUserCompetitionIndex));
        CompetitionWidgetDataFactory::PopulateCompetitionInstance(
            widgetData, UserCompetitionExtension::GetCompetitionInstance(*shown), shown,
            UserCompetitionExtension::GetParticipantRewardData(*shown), *competitionSettings);
    } else {
        CompetitionWidgetDataFactory::PopulateEmptyCompetitionInstance(widgetData);
    }
    SetDirty();
}

void CompetitionHudPopulator::OnTickUpdate() {
    // Runs once a second.
    const UserCompetitions& displayed = DisplayedUserCompetitions();
    // Besides saving work, this keeps the modulo below from dividing by zero.
    if (displayed.empty())
        return;
    // With a duration of 2, three ticks raise the counter from 0 to 3, and the fourth tick
    // switches.
    if (static_cast<float>(secondsSinceLastSwitch) <= competitionSettings->rotationDuration) {
        ++secondsSinceLastSwitch;
        return;
    }
    // Wraps around at the end: with three entries, index 2 is followed by 0. A single entry stays
    // at 0 and is merely filled in again.
    currentUserCompetitionIndex = (currentUserCompetitionIndex + 1) % static_cast<int>(displayed.size());
    secondsSinceLastSwitch = 0;
    PopulateCurrentUserCompetition();
}

const Registration competitionHudPopulator([](TypeRegistry& types) { types.Add<CompetitionHudPopulator>(); });

} // namespace Pellory
