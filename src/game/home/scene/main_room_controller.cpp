/*
 * Reacts to the events of the room's `MainRoomPopulator` with particle effects, furniture
 * animations and screens. The upgrade from level 0 runs as a renovation: `OnRenovationStarted`
 * creates the shared `renovation` state, and `PlayRenovateAnimation` hides the furniture and then
 * waits. `OnUpgradeCompleted` and `OnRenovationFailed` write the server's answer into that state,
 * which lets the routine go on to `EndRenovation`. An upgrade that completes while no renovation
 * is running gets the celebration instead. Focus changes and the choice of screen don't touch this
 * state.
 */
#include "game/home/scene/main_room_controller.h"

#include "engine/data/type_registry.h"
#include "engine/particles/particle_system.h"
#include "engine/render/renderer.h"
#include "game/home/model/home_store_adapter.h"
#include "game/home/scene/furniture_slot_controller.h"
#include "game/home/ui/main_room_populator.h"
#include "runtime/fields.h"
#include "ui/utility/renderer_extension.h"

namespace Pellory {
namespace {

void ShowAndPlay(ParticleSystem& effect) {
    effect.Node().SetActive(true);
    effect.Play();
}

} // namespace

MainRoomController::MainRoomController() = default;
MainRoomController::~MainRoomController() = default;

// The result is dereferenced at once, so the component must be present whenever a method of this
// class asks for it.
MainRoomPopulator& MainRoomController::Populator() const {
    return *GetComponent<MainRoomPopulator>();
}

void MainRoomController::OnCreate() {
    FurnishedRoomController::OnCreate();
    ObserveHomeEvents(landId);
    MainRoomPopulator& populator = Populator();
    populator.OnUpgradeCompleted.Add({this, &MainRoomController::OnUpgradeCompleted});
    populator.OnRenovationStarted.Add({this, &MainRoomController::OnRenovationStarted});
    populator.OnRenovationFailed.Add({this, &MainRoomController::OnRenovationFailed});
    populator.OnConstructionTimerStarted.Add({this, &MainRoomController::OnConstructionTimerStarted});
    populator.OnConstructionTimerCompleted.Add({this, &MainRoomController::HideRenovationEffect});
}

void MainRoomController::OnDisable() {
    FurnishedRoomController::OnDisable();
    // Ends a running renovation here, because its routine stops when the room is disabled.
    if (!renovation)
        return;
    // The stopped routine can't reach its own line that hides the effect.
    HideRenovationEffect();
    // If the server hasn't answered yet, this counts as not upgraded: the furniture returns
    // without delay, and `onEnded` still runs.
    EndRenovation();
}

void MainRoomController::SetHomeStoreAdapter(Ref<HomeStoreAdapter> adapter) {
    homeStoreAdapter = std::move(adapter);
    Populator().SetHomeStoreAdapter(homeStoreAdapter);
}

void MainRoomController::PreloadWidgets() {
    Populator().PreloadWidgets();
}

void MainRoomController::ShowRoom(const Ref<HomeEvent::ShowRoomEventData>& data) {
    // Null data clears a request left over from an earlier call. The flag is set before the base
    // class runs, so that it's in place for `PresentRoomScreen`.
    showRoomUpgrade = data && data->showRoomUpgrade;
    FurnishedRoomController::ShowRoom(data);
}

void MainRoomController::PresentRoomScreen() {
    if (!homeStoreAdapter->IsOwnerMode())
        return;
    // Reading the request also clears it, so it affects a single presentation. At level 3, a
    // requested upgrade screen is followed by the normal room view next time, whereas a room at
    // level 0 gets the upgrade screen each time.
    const bool isUpgradeRequested = std::exchange(showRoomUpgrade, false);
    const bool needsRenovation = Populator().GetLevel() == 0;
    PresentWhileFocused(isUpgradeRequested || needsRenovation ? roomUpgradePair : roomViewPair, {landId});
}

void MainRoomController::ApplyFocusEffects(bool isFocused) {
    isFocused ? Populator().OnRoomFocus() : Populator().OnRoomUnfocus();
    for (const Handle<FurnitureSlotController>& slot : slotControllersToHideOnFocus)
        isFocused ? slot->Hide(hideSlotAnimationDuration) : slot->Show(hideSlotAnimationDuration);
    for (const Handle<Renderer>& renderer : renderersToHideOnFocus)
        RendererExtension::Fade(*renderer, isFocused ? 0 : 1, hideSlotAnimationDuration);
}

void MainRoomController::OnConstructionTimerStarted() {
    // The timers of later upgrades leave the effect off. `HideRenovationEffect` needs no such
    // check when a timer ends, since it merely switches the node off.
    if (renovationEffect && Populator().GetLevel() == 0)
        ShowAndPlay(*renovationEffect);
}

void MainRoomController::HideRenovationEffect() {
    if (renovationEffect)
        renovationEffect->Node().SetActive(false);
}

void MainRoomController::OnUpgradeCompleted() {
    // During a renovation, the answer is just recorded, because `PlayRenovateAnimation` decides
    // when to finish. The celebration requires an enabled room, as its routine would stop in a
    // disabled one.
    if (renovation)
        renovation->isAcceptedByServer = true;
    else if (upgradeCompletedCelebration && IsActiveAndEnabled())
        StartRoutine(PlayUpgradeCompletedCelebration());
}

Routine MainRoomController::PlayUpgradeCompletedCelebration() {
    // The furniture starts to move at the midpoint of the effect. With a duration of 2 s and a
    // slot delay of 0.1 s, the slots start at 1.0 s, 1.1 s, 1.2 s and so on, and the effect is
    // hidden at 2 s, however many slots there are.
    const float halfDuration = upgradeCompletedCelebration->duration / 2;
    ShowAndPlay(*upgradeCompletedCelebration);
    co_await Seconds(halfDuration);
    // `Upgrade` only animates the furniture.
    for (size_t i = 0; i < slotControllers.size(); ++i)
        slotControllers[i]->Upgrade(/*delay=*/static_cast<float>(i) * upgradeCompletedSlotAnimationDelay);
    co_await Seconds(halfDuration);
    upgradeCompletedCelebration->Node().SetActive(false);
}

void MainRoomController::OnRenovationStarted(Callback<> onEnded) {
    if (renovation) {
        // Only a precaution: `MainRoomPopulator` doesn't raise this event again before the animation has ended. If it
        // did, the animation would wait for another answer of the server.
        renovation->isAcceptedByServer.reset();
        return;
    }
    // The state must exist before the routine starts, because the routine writes to it without a
    // check.
    renovation = Renovation{.onEnded = std::move(onEnded)};
    StartRoutine(PlayRenovateAnimation());
}

void MainRoomController::OnRenovationFailed() {
    // The second test asks whether the optional is empty, not whether its value is false. An
    // answer that has already arrived is therefore kept.
    if (renovation && !renovation->isAcceptedByServer)
        renovation->isAcceptedByServer = false;
}

Routine MainRoomController::PlayRenovateAnimation() {
    // Set before the loop, so that a slot that reports back immediately is counted correctly.
    // Without slots it's 0, and only the server's answer is awaited.
    renovation->slotsFading = slotControllers.size();
    const auto onSlotFaded = [this] {
        // A fade can end after `EndRenovation` has cleared the state. The count is unsigned, so
        // going below 0 would wrap to a huge number and the routine would wait forever.
        if (renovation && renovation->slotsFading > 0)
            --renovation->slotsFading;
    };
    // `CompleteRenovation` hides the old furniture, in spite of its name.
    for (const Handle<FurnitureSlotController>& slot : slotControllers)
        slot->CompleteRenovation(furnitureFadeDuration, {this, onSlotFaded});
    // Meanwhile, the server is asked to complete the renovation. If its answer takes longer than the effect, `Until`
    // waits for it.
    if (renovationEffect) {
        ShowAndPlay(*renovationEffect);
        co_await Seconds(renovationEffect->duration);
        renovationEffect->Node().SetActive(false);
    }
    // A refusal ends the wait as well, since it also gives the optional a value.
    co_await Until([this] { return renovation->isAcceptedByServer.has_value() && renovation->slotsFading == 0; });
    EndRenovation();
}

void MainRoomController::EndRenovation() {
    // Requires a running renovation. The state is cleared before anything else happens, so fades
    // that end later find nothing to count, and `onEnded` may lead to a new renovation.
    const Renovation endedRenovation = *std::exchange(renovation, std::nullopt);
    // False both for a refusal and for an answer that hasn't arrived.
    const bool wasUpgraded = endedRenovation.isAcceptedByServer == true;
    // Waits after an upgrade before the hidden furniture is shown again. Meanwhile, new models replace most of it.
    const float delay = wasUpgraded ? furnitureFadeDuration : 0;
    for (const Handle<FurnitureSlotController>& slot : slotControllers)
        slot->RestoreAfterRenovation(furnitureFadeDuration, delay);
    // Comes last, so that a renovation started from this callback doesn't have its furniture
    // restored by the loop above.
    endedRenovation.onEnded.InvokeIfSet();
}

void MainRoomController::Describe(Fields<MainRoomController>& fields) {
    using Self = MainRoomController;
    // Some keys differ from their members: `renovationFadeOutDuration` also sets the time of the
    // fade back in, and `renovationCompletedCelebration` is the effect that plays while the
    // renovation is running.
    fields.Inherit<FurnishedRoomController>()
        .Add("landId", &Self::landId)
        .Add("roomView", &Self::roomViewPair)
        .Add("roomUpgrade", &Self::roomUpgradePair)
        .Add("slotControllersToHideOnFocus", &Self::slotControllersToHideOnFocus)
        .Add("renderersToHideOnFocus", &Self::renderersToHideOnFocus)
        .Add("hideSlotAnimationDuration", &Self::hideSlotAnimationDuration)
        .Add("upgradeCompletedCelebration", &Self::upgradeCompletedCelebration)
        .Add("upgradeCompletedSlotAnimationDelay", &Self::upgradeCompletedSlotAnimationDelay)
        .Add("renovationFadeOutDuration", &Self::furnitureFadeDuration)
        .Add("renovationCompletedCelebration", &Self::renovationEffect);
}

const Registration mainRoomController([](TypeRegistry& types) { types.Add<MainRoomController>(); });

} // namespace Pellory
