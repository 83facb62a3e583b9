#include "game/home/scene/furnished_room_controller.h"

#include "engine/data/type_registry.h"
#include "game/common/scenes/vignette_controller.h"
#include "game/core/stores/observer_store.h"
#include "game/home/scene/furniture_slot_controller.h"
#include "game/home/scene/home_scene_references.h"
#include "game/home/ui/furniture_slot_events.h"
#include "game/home/ui/ui_home_service.h"
#include "runtime/fields.h"
#include "ui/views/view_manager.h"

#include <algorithm>

namespace Pellory {
namespace {

void FocusCameraOn(const CameraFocusTargetContainer& target) {
    HomeSceneReferences::Instance().homeCamera->SetCameraTarget(target.GetCameraFocusTarget(), /*focus=*/true);
}

} // namespace

void FurnishedRoomController::ObserveHomeEvents(std::optional<int> landId) {
    homeEventObservations.Clear();
    if (!landId)
        return;
    ObserverStore& store = ObserverStore::Instance();
    store.Observe(homeEventObservations, HomeEvent::GetShowRoomEventName(*landId),
                  {this, &FurnishedRoomController::OnShowRoomEvent});
    store.Observe(homeEventObservations, HomeEvent::GetSelectFurnitureSlotEventName(*landId),
                  {this, &FurnishedRoomController::SelectFurnitureSlot});
    store.Observe(homeEventObservations, HomeEvent::GetHideFurnitureSlotEventName(*landId),
                  {this, &FurnishedRoomController::HideFurnitureSlot});
}

void FurnishedRoomController::OnShowRoomEvent(const Value&, const Value& data) {
    ShowRoom(data.AsOrDefault<Ref<HomeEvent::ShowRoomEventData>>());
}

void FurnishedRoomController::ShowRoom(const Ref<HomeEvent::ShowRoomEventData>& data) {
    OnRoomClickedWithCallback(data ? data->onShowRoom : nullptr);
}

void FurnishedRoomController::SelectFurnitureSlot(const Value&, const Value& data) {
    const auto selection = data.AsOrDefault<Ref<HomeEvent::SelectFurnitureSlotEventData>>();
    if (!selection)
        return;
    // In spite of its name, `roomId` is the id of the slot.
    const std::string& slotKey = selection->roomId;
    OnFurnitureSlotSelected(slotKey, selection->isEquipmentEquipped);
}

void FurnishedRoomController::OnRoomWillFocus() {
    // Calls the base class even if the camera only returns from a furniture slot, because `OnRoomWillLoseFocus` has
    // enabled the room's colliders. This disables them again.
    AbstractRoomController::OnRoomWillFocus();
    const bool returnsFromSlot = std::exchange(skipRoomFocus, false);
    if (returnsFromSlot) {
        VignetteController::Instance().InstantFocus(Node());
    } else {
        roomPopulator->OnFurnitureSlotSelected.Add({this, &FurnishedRoomController::OnFurnitureSlotSelected});
        VignetteController::Instance().Focus(Node());
        ApplyFocusEffects(/*isFocused=*/true);
    }
    PresentRoomScreen();
}

void FurnishedRoomController::OnRoomWillLoseFocus() {
    // If a slot is selected, the camera only moves to this slot, so the room's focus effects keep running.
    if (selectedSlot) {
        // If a tap reaches the room meanwhile, the camera returns to it.
        EnableRoomColliders();
    } else {
        AbstractRoomController::OnRoomWillLoseFocus();
        roomPopulator->OnFurnitureSlotSelected.Remove({this, &FurnishedRoomController::OnFurnitureSlotSelected});
        VignetteController::Instance().Unfocus();
        ApplyFocusEffects(/*isFocused=*/false);
    }
    if (const std::optional<ViewHash> view = std::exchange(roomViewHash, std::nullopt))
        ViewManager::Instance().DismissView(*view);
}

void FurnishedRoomController::PresentWhileFocused(const ViewLayerPair& view, const ListRef& args) {
    const auto releaseCamera = UIHomeService::GetCameraReleaseCallback();
    const auto onWillTransition = [releaseCamera](TransitionType transition) {
        if (transition == TransitionType::Dismiss)
            releaseCamera();
    };
    ViewManager& views = ViewManager::Instance();
    // Dismisses the view first, because another screen may already have opened it. Presenting an open view again would
    // not add the callback that releases the camera.
    views.DismissView(ViewHash::OfView(view.viewAddress, view.layerName, args));
    roomViewHash =
        views.PresentView(view.viewAddress, view.layerName, onWillTransition, /*onDidTransition=*/nullptr, args);
}

Handle<FurnitureSlotController> FurnishedRoomController::GetFurnitureSlotController(std::string_view slotKey) const {
    const auto found = std::ranges::find(slotControllers, slotKey, &FurnitureSlotController::SlotKey);
    return found == slotControllers.end() ? nullptr : *found;
}

void FurnishedRoomController::OnFurnitureSlotSelected(const std::string& slotKey, bool isEquipped) {
    const Handle<FurnitureSlotController> slot = GetFurnitureSlotController(slotKey);
    if (!slot)
        return;
    // The callback must be in this event only once, even if a slot was already selected.
    const Callback<> onPopupClosed{this, &FurnishedRoomController::OnFurnitureSlotHidden};
    roomPopulator->OnFurnitureSlotHidden.Remove(onPopupClosed);
    roomPopulator->OnFurnitureSlotHidden.Add(onPopupClosed);
    RelayPopupEventsTo(slot);
    selectedSlot = slot;
    slot->Select(/*showHighlight=*/true);
    // The primary view is for the popup about the slot's furniture, the secondary view for other popups. From both,
    // the room's own widgets would be partly visible behind the HUD, so `SetUIOpacity` hides them.
    FocusCameraOn(isEquipped ? slot->primaryViewCameraFocusTarget : slot->secondaryViewCameraFocusTarget);
    HideAllFurnitureSlotBadgesExcept(KeepsBadgeOfSelectedSlot() ? slot : nullptr);
    SetUIOpacity(0);
}

void FurnishedRoomController::OnFurnitureSlotHidden() {
    // While a slot is selected, the room's focus effects keep running. So if one was selected, `OnRoomClicked` must not
    // start them a second time.
    skipRoomFocus = DeselectSlot();
    OnRoomClicked();
}

void FurnishedRoomController::AbandonFurnitureSlot() {
    if (selectedSlot && DeselectSlot())
        OnRoomWillLoseFocus();
}

/// This can leave the slot highlighted. The highlight then disappears when the camera returns to the room, or when the
/// room loses the focus.
bool FurnishedRoomController::DeselectSlot() {
    roomPopulator->OnFurnitureSlotHidden.Remove({this, &FurnishedRoomController::OnFurnitureSlotHidden});
    RelayPopupEventsTo(nullptr);
    ShowAllFurnitureSlotBadges();
    SetUIOpacity(1);
    const bool wasSelected = static_cast<bool>(selectedSlot);
    selectedSlot = nullptr;
    return wasSelected;
}

void FurnishedRoomController::RelayPopupEventsTo(const Handle<FurnitureSlotController>& slot) {
    FurnitureSlotEvents& events = *roomPopulator;
    if (!slot) {
        events.OnFurnitureSlotSecondaryViewPresented = nullptr;
        events.OnFurnitureSlotSecondaryViewDismissed = nullptr;
        events.OnFurnitureSlotStatusGained = nullptr;
        events.OnFurnitureRecycled = nullptr;
        events.OnFurniturePurchased = nullptr;
        return;
    }
    // The room moves the camera itself. The slot plays the effects. `Buy`, for example, is the effect of a purchase.
    events.OnFurnitureSlotSecondaryViewPresented = {this,
                                                    &FurnishedRoomController::OnFurnitureSlotSecondaryViewPresented};
    events.OnFurnitureSlotSecondaryViewDismissed = {this,
                                                    &FurnishedRoomController::OnFurnitureSlotSecondaryViewDismissed};
    events.OnFurnitureSlotStatusGained = {slot, &FurnitureSlotController::RevealStatusGainedRewards};
    events.OnFurnitureRecycled = {slot, &FurnitureSlotController::RevealRewards};
    events.OnFurniturePurchased = {slot, &FurnitureSlotController::Buy};
}

void FurnishedRoomController::OnFurnitureSlotSecondaryViewPresented() {
    if (selectedSlot)
        FocusCameraOn(selectedSlot->secondaryViewCameraFocusTarget);
}

void FurnishedRoomController::OnFurnitureSlotSecondaryViewDismissed() {
    if (selectedSlot)
        FocusCameraOn(selectedSlot->primaryViewCameraFocusTarget);
}

void FurnishedRoomController::HideAllFurnitureSlotBadgesExcept(const Handle<FurnitureSlotController>& slotWithBadge) {
    for (const Handle<FurnitureSlotController>& slot : slotControllers) {
        if (slot != slotWithBadge)
            slot->HideBadge(fadeBadgeAnimationLengthInSeconds);
    }
}

void FurnishedRoomController::ShowAllFurnitureSlotBadges() {
    for (const Handle<FurnitureSlotController>& slot : slotControllers)
        slot->ShowBadge(fadeBadgeAnimationLengthInSeconds);
}

void FurnishedRoomController::Describe(Fields<FurnishedRoomController>& fields) {
    fields.Inherit<AbstractRoomController>()
        .Add("slotControllers", &FurnishedRoomController::slotControllers)
        .Add("fadeBadgeAnimationLengthInSeconds", &FurnishedRoomController::fadeBadgeAnimationLengthInSeconds);
}

void FurnishedRoomController::Wire(FurnishedRoomController& room) {
    room.roomPopulator = room.GetComponent<FurnitureSlotEvents>();
    if (room.slotControllers.empty())
        room.slotControllers = room.Node().GetComponentsInChildren<FurnitureSlotController>(Inactive::Include);
}

const Registration furnishedRoomController([](TypeRegistry& types) { types.Wire(&FurnishedRoomController::Wire); });

} // namespace Pellory
