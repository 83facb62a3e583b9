#include "engine/data/type_registry.h"
#include "game/account/model/link_api.h"
#include "game/account/model/link_packets.h"
#include "game/common/player_facing_errors.h"
#include "game/common/timers/abstract_timer_tracker.h"
#include "game/common/timers/timer_observations.h"
#include "game/common/timers/timer_tracking_controller.h"
#include "game/common/ui/timers/timer_widget_populator.h"
#include "game/common/ui/ui_unfolding_service.h"
#include "game/common/unfolding/unfolding_service.h"
#include "game/common/unfolding/unfolding_store.h"
#include "game/core/stores/user_store.h"
#include "game/groups/model/group_service.h"
#include "game/groups/model/group_store.h"
#include "game/realm/model/realm_service.h"
#include "game/realm/model/realm_store.h"
#include "observation/observation_set.h"
#include "runtime/fields.h"
#include "ui/views/view_layer_pair.h"
#include "ui/views/view_manager.h"
#include "ui/widgets/on_enable_widget_populator.h"

namespace Pellory {
namespace {

/// A button of the main menu, which opens one view. If its feature hasn't unfolded yet, it shows the prerequisites
/// instead.
class MainMenuOverlayButtonChildPopulator : public OnEnableWidgetPopulator {
public:
    static void Describe(Fields<MainMenuOverlayButtonChildPopulator>& fields);

protected:
    void RegisterCallbacks() override;
    void RuntimeInitialize() override;
    void StartRuntimePopulating() override;

    /// Opens the button's view when the player taps the button.
    virtual void PresentView();

private:
    void OnUnfoldingUpdate();
    void OnView();
    bool DisplayViewIfCannotView() const;

    /// The feature that must have unfolded. Empty if the button always works.
    std::string unfoldingStep;
    /// The view that the button opens. If this is null, the button opens `viewPair` instead.
    Ref<ViewLayerPairAsset> viewPairAsset;
    std::optional<ViewLayerPair> viewPair;
};

/// Opens the view of the player's own crew. Without a crew, opens the same view as the base class.
class MainMenuOverlayGroupButtonChildPopulator final : public MainMenuOverlayButtonChildPopulator {
public:
    static void Describe(Fields<MainMenuOverlayGroupButtonChildPopulator>& fields);

private:
    void PresentView() override;

    ViewLayerPair inGroupViewPair;
};

/// Opens the view in which the player links their account. If it is already linked, opens the settings instead.
class AccountButtonChildPopulator final : public MainMenuOverlayButtonChildPopulator {
public:
    static void Describe(Fields<AccountButtonChildPopulator>& fields);

private:
    void PresentView() override;

    ViewLayerPair linkedViewPair;
    bool isRequestingLinks = false;
};

/// The button for the security of the home. It also shows for how long the player can't raise a shield.
class SecurityButtonChildPopulator final : public MainMenuOverlayButtonChildPopulator {
private:
    void RuntimeInitialize() override;
    void StartRuntimePopulating() override;
    void StopRuntimePopulating() override;

    void ShowShieldPrevention();
    void UpdateAndObserveShieldPreventionTimer();

    ObservationSet timerObservation;
};

} // namespace

void MainMenuOverlayButtonChildPopulator::RegisterCallbacks() {
    AddCallback("on_view", &MainMenuOverlayButtonChildPopulator::OnView);
}

void MainMenuOverlayButtonChildPopulator::RuntimeInitialize() {
    widgetData["is_unfolded"] = true;
    widgetData["navigation_link_params"] = DictionaryRef();
    SetDirty();
}

void MainMenuOverlayButtonChildPopulator::StartRuntimePopulating() {
    if (unfoldingStep.empty())
        return;
    CallNowAndOnChange(&MainMenuOverlayButtonChildPopulator::OnUnfoldingUpdate,
                       KeyIn(UnfoldingStore::Instance().userUnfoldings, unfoldingStep));
}

void MainMenuOverlayButtonChildPopulator::OnUnfoldingUpdate() {
    widgetData["is_unfolded"] = UnfoldingService::IsUnfolded(unfoldingStep);
}

void MainMenuOverlayButtonChildPopulator::OnView() {
    if (!DisplayViewIfCannotView())
        PresentView();
}

bool MainMenuOverlayButtonChildPopulator::DisplayViewIfCannotView() const {
    return !useDesignerData && !unfoldingStep.empty() && UIUnfoldingService::DisplayViewIfNotUnfolded(unfoldingStep);
}

void MainMenuOverlayButtonChildPopulator::PresentView() {
    if (viewPairAsset)
        ViewManager::Instance().PresentView(*viewPairAsset);
    else if (viewPair)
        ViewManager::Instance().PresentView(*viewPair);
}

void MainMenuOverlayButtonChildPopulator::Describe(Fields<MainMenuOverlayButtonChildPopulator>& fields) {
    using Self = MainMenuOverlayButtonChildPopulator;
    fields.Inherit<OnEnableWidgetPopulator>()
        .Add("unfoldingStep", &Self::unfoldingStep)
        .Add("asset", &Self::viewPairAsset)
        .Add("pair", &Self::viewPair);
}

void MainMenuOverlayGroupButtonChildPopulator::PresentView() {
    if (!useDesignerData && GroupService::IsInGroup())
        ViewManager::Instance().PresentView(inGroupViewPair, {GroupStore::Instance().activeGroupId.Val()});
    else
        MainMenuOverlayButtonChildPopulator::PresentView();
}

void MainMenuOverlayGroupButtonChildPopulator::Describe(Fields<MainMenuOverlayGroupButtonChildPopulator>& fields) {
    fields.Inherit<MainMenuOverlayButtonChildPopulator>().Add(
        "inGroupPair", &MainMenuOverlayGroupButtonChildPopulator::inGroupViewPair);
}

void AccountButtonChildPopulator::PresentView() {
    // A preview can't ask the server whether the account is linked.
    if (useDesignerData)
        return MainMenuOverlayButtonChildPopulator::PresentView();
    if (isRequestingLinks)
        return;
    isRequestingLinks = true;
    const auto onAnswer = [this](const Ref<LinkDisplayInfoPacket>& links) {
        isRequestingLinks = false;
        // The menu may no longer exist when the answer arrives. Then this opens no view.
        if (IsDestroyed())
            return;
        const bool isAccountLinked = !links->userLinkInfo.Get(Channel::NUVO_ID).empty();
        if (isAccountLinked)
            ViewManager::Instance().PresentView(linkedViewPair);
        else
            MainMenuOverlayButtonChildPopulator::PresentView();
    };
    const auto onFailure = [this](const Value&, const std::string&) { isRequestingLinks = false; };
    LinkAPI::GetLinkDisplayInfo({this, onAnswer}, GetPlayerFacingFailureCallback({this, onFailure}), /*retry=*/true);
}

void AccountButtonChildPopulator::Describe(Fields<AccountButtonChildPopulator>& fields) {
    fields.Inherit<MainMenuOverlayButtonChildPopulator>().Add("linkedPair",
                                                              &AccountButtonChildPopulator::linkedViewPair);
}

void SecurityButtonChildPopulator::RuntimeInitialize() {
    MainMenuOverlayButtonChildPopulator::RuntimeInitialize();
    widgetData["is_shield_prevented"] = false;
}

void SecurityButtonChildPopulator::StartRuntimePopulating() {
    MainMenuOverlayButtonChildPopulator::StartRuntimePopulating();
    CallNowAndOnChange(&SecurityButtonChildPopulator::ShowShieldPrevention, RealmStore::Instance().userCities);
}

void SecurityButtonChildPopulator::StopRuntimePopulating() {
    timerObservation.Clear();
}

void SecurityButtonChildPopulator::ShowShieldPrevention() {
    widgetData["is_shield_prevented"] = RealmService::IsShieldPrevented();
    UpdateAndObserveShieldPreventionTimer();
    SetDirty();
}

void SecurityButtonChildPopulator::UpdateAndObserveShieldPreventionTimer() {
    timerObservation.Clear();
    // While this timer runs, the player can't raise a shield.
    const Ref<AbstractTimerTracker> tracker = TimerTrackingController::Instance().GetTracker(
        TimerType::SHIELD_PREVENTION_EXPIRY, UserStore::Instance().UserId());
    widgetData["shield_prevention_timer"] = TimerWidgetPopulator::PopulateWidgetData(tracker);
    // The widget data already has the present state, so this only observes later changes.
    if (tracker)
        TimerObservations::ObserveState(timerObservation, *tracker,
                                        {this, [this](TimerState) { ShowShieldPrevention(); }});
}

const Registration mainMenuButtons([](TypeRegistry& types) {
    types.Add<MainMenuOverlayButtonChildPopulator>()
        .Add<MainMenuOverlayGroupButtonChildPopulator>()
        .Add<AccountButtonChildPopulator>()
        .Add<SecurityButtonChildPopulator>();
});

} // namespace Pellory
