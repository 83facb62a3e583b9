/*
 * Fills the display at the top of a neighbour's home and handles its buttons for leaving, level
 * details and gifts. Setup stores the adapter of the home and the leave callback; populating then
 * copies the adapter's values into the widget data, so setup has to come first. The gift flags are
 * also refreshed while the view is populated, whenever the unfoldings behind them change. Both the
 * leave button and the dismissal of the view lead to the leave callback, which is cleared as it
 * runs and so runs at most once for each setup.
 */
#include "engine/data/type_registry.h"
#include "foundation/localization/localized_string.h"
#include "foundation/logging/logging.h"
#include "game/common/ui/view_widget_populator.h"
#include "game/common/ui/widgets/avatar_widget_populator.h"
#include "game/common/unfolding/unfolding_service.h"
#include "game/common/unfolding/unfolding_store.h"
#include "game/groups/ui/choose_gift_populator.h"
#include "game/groups/ui/gifts/gift_service.h"
#include "game/home/model/home_store_adapter.h"
#include "runtime/fields.h"
#include "ui/views/view_layer_pair.h"
#include "ui/views/view_manager.h"

namespace Pellory {
namespace {

/// Shows whose home the player is visiting. The arguments are the `HomeStoreNeighbourAdapter` of this home, and a
/// callback that runs when the view closes.
class NeighbourTopHudPopulator final : public ViewWidgetPopulator {
public:
    NeighbourTopHudPopulator();
    ~NeighbourTopHudPopulator() override;

    static void Describe(Fields<NeighbourTopHudPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ListRef& args) override;
    void StartRuntimePopulating() override;

private:
    void PopulateGiftingAvailability();
    void OnLeaveClicked();
    void OnLevelDetailsClicked();
    void OnGiftClicked();
    void OnViewWillTransition(TransitionType transition);
    void RunOnLeaveOnce();

    ViewLayerPair giftingView;

    Ref<HomeStoreNeighbourAdapter> homeStoreAdapter;
    // Empty once it has run, which is how a second attempt to leave is recognised.
    Callback<> onLeave;
    // Kept outside the widget data so that the choice survives when populating starts again.
    bool isLevelDetailsShown = false;
};

} // namespace

NeighbourTopHudPopulator::NeighbourTopHudPopulator() = default;
NeighbourTopHudPopulator::~NeighbourTopHudPopulator() = default;

void NeighbourTopHudPopulator::Describe(Fields<NeighbourTopHudPopulator>& fields) {
    fields.Inherit<ViewWidgetPopulator>().Add("giftingView", &NeighbourTopHudPopulator::giftingView);
}

void NeighbourTopHudPopulator::RuntimeInitialize() {
    using Self = NeighbourTopHudPopulator;
    AddCallback("on_leave_clicked", &Self::OnLeaveClicked);
    AddCallback("on_level_details_clicked", &Self::OnLevelDetailsClicked);
    AddCallback("on_gift_clicked", &Self::OnGiftClicked);
    // The view can also be dismissed without a tap on the leave button. This listener makes the
    // callback run then too.
    GetViewController()->AddWillTransitionEventListener({this, &Self::OnViewWillTransition});
}

void NeighbourTopHudPopulator::RuntimeSetup(const ListRef& args) {
    if (args.IsEmpty())
        return Logging::LogError("NeighbourTopHudPopulator is missing an argument");
    homeStoreAdapter = args[0].AsOrDefault<Ref<HomeStoreNeighbourAdapter>>();
    // A first argument of another type ends up as null here. The error is only logged, and
    // populating then leaves the widget data untouched.
    if (!homeStoreAdapter)
        Logging::LogError("NeighbourTopHudPopulator requires HomeStoreNeighbourAdapter as its first argument!");
    onLeave = args.Get(1).AsOrDefault<Callback<>>();
}

void NeighbourTopHudPopulator::StartRuntimePopulating() {
    if (!homeStoreAdapter)
        return;
    const HomeStoreNeighbourAdapter& home = *homeStoreAdapter;
    widgetData["player_name"] = Format(LocalizedString("{0}'s Home"), home.GetPlayerName());
    widgetData["avatar"] = AvatarWidgetPopulator::PopulateWidgetData(static_cast<int>(home.GetPlayerAvatarId()));
    // The number is put into the translated pattern, so level 12 reads "Home Level 12" in English.
    widgetData["home_level"] = Format(LocalizedString("Home Level {0}"), home.GetHomeLevel());
    widgetData["score_amount"] = home.GetScore();
    // An empty score turns its display off instead of leaving a blank one. The rank below follows
    // the same rule.
    widgetData["score_enabled"] = !home.GetScore().empty();
    widgetData["rank_amount"] = home.GetRank();
    widgetData["rank_enabled"] = !home.GetRank().empty();
    widgetData["is_level_details_shown"] = isLevelDetailsShown;
    auto& unfoldings = UnfoldingStore::Instance().userUnfoldings;
    // Runs at once for the initial flags, then again when either entry changes, so the gift button
    // can appear or unlock during the visit.
    CallNowAndOnChange(&NeighbourTopHudPopulator::PopulateGiftingAvailability,
                       KeyIn(unfoldings, UnfoldingStep::GIFTING_VISIBLE), KeyIn(unfoldings, UnfoldingStep::GIFTING));
}

void NeighbourTopHudPopulator::PopulateGiftingAvailability() {
    widgetData["is_gift_visible"] = GiftService::IsGiftingVisible();
    widgetData["can_gift"] = GiftService::IsGiftingUnfolded();
}

void NeighbourTopHudPopulator::OnLeaveClicked() {
    // The callback runs before the dismissal begins. If the dismissal then reports its transition,
    // `OnViewWillTransition` finds the callback already cleared.
    RunOnLeaveOnce();
    DismissView();
}

void NeighbourTopHudPopulator::OnLevelDetailsClicked() {
    isLevelDetailsShown = !isLevelDetailsShown;
    widgetData["is_level_details_shown"] = isLevelDetailsShown;
    SetDirty();
}

void NeighbourTopHudPopulator::OnGiftClicked() {
    // True means that another view has been shown because gifting hasn't unfolded, so the choice
    // of gifts stays closed.
    if (!GiftService::DisplayViewIfGiftingNotUnfolded())
        ViewManager::Instance().PresentView(giftingView, ChooseGiftPopulator::BuildArgs(homeStoreAdapter->GetUser()));
}

void NeighbourTopHudPopulator::OnViewWillTransition(TransitionType transition) {
    // Other transitions, such as the view's appearance, must not count as leaving.
    if (transition == TransitionType::Dismiss)
        RunOnLeaveOnce();
}

void NeighbourTopHudPopulator::RunOnLeaveOnce() {
    // The exchange empties the field before the call, so even a callback that itself dismisses
    // this view can't run a second time.
    std::exchange(onLeave, nullptr).InvokeIfSet();
}

const Registration neighbourTopHudPopulator([](TypeRegistry& types) { types.Add<NeighbourTopHudPopulator>(); });

} // namespace Pellory
