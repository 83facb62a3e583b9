#pragma once

#include "game/home/scene/abstract_room_controller.h"
#include "game/home/ui/home_event.h"
#include "observation/observation_set.h"
#include "ui/views/view_hash.h"

namespace Nuvo {
struct ViewLayerPair;
}

namespace Pellory {

class FurnitureSlotEvents;
class FurnitureSlotController;

/// Base of main rooms and bedrooms. The camera can focus on the room, and from there on one of its furniture slots.
/// Other screens can move the camera with the events in `HomeEvent`.
class FurnishedRoomController : public AbstractRoomController {
public:
    /// Moves the camera to the slot. Does nothing if the room has no such slot.
    void OnFurnitureSlotSelected(const std::string& slotKey, bool isEquipped);
    /// Moves the camera from the slot back to the room.
    void OnFurnitureSlotHidden();
    /// Deselects the selected slot, and ends the room's focus effects. Unlike `OnFurnitureSlotHidden`, this doesn't
    /// move the camera back to the room. Does nothing if no slot is selected.
    void AbandonFurnitureSlot();
    /// Returns the controller of the slot, or null if the room has no such slot.
    Handle<FurnitureSlotController> GetFurnitureSlotController(std::string_view slotKey) const;

    static void Describe(Fields<FurnishedRoomController>& fields);
    /// Finds the populator on the room's own node. If the XML doesn't list the room's furniture slots, uses all slots
    /// below this node.
    static void Wire(FurnishedRoomController& room);

protected:
    void OnRoomWillFocus() override;
    void OnRoomWillLoseFocus() override;

    /// Handles the event `HomeEvent::SHOW_ROOM`: moves the camera to the room. `data` is the value of the event, and
    /// may be null.
    virtual void ShowRoom(const Ref<HomeEvent::ShowRoomEventData>& data);
    /// Opens the room's view when the camera moves to the room, or returns to it from a furniture slot. Does nothing if
    /// there is no view for the room, as in another player's home.
    virtual void PresentRoomScreen() = 0;
    /// Runs when the room gets or loses the focus, but not when the camera moves between the room and its slots.
    virtual void ApplyFocusEffects(bool isFocused) = 0;
    virtual bool KeepsBadgeOfSelectedSlot() const = 0;

    /// Observes the home events of this land. Ends the observations for the previous land.
    void ObserveHomeEvents(std::optional<int> landId);
    /// Opens a view, which closes when the camera leaves the room or moves to one of its slots. If the player closes
    /// the view, the room loses the focus.
    void PresentWhileFocused(const ViewLayerPair& view, const ListRef& args);

    std::vector<Handle<FurnitureSlotController>> slotControllers;

private:
    void OnShowRoomEvent(const Value& previous, const Value& data);
    void SelectFurnitureSlot(const Value& previous, const Value& data);
    void HideFurnitureSlot(const Value&, const Value&) { OnFurnitureSlotHidden(); }

    /// Deselects the current slot. Returns false if no slot was selected.
    bool DeselectSlot();
    /// Lets `slot` and the camera react to what happens in the slot's popup, such as a purchase. If `slot` is null,
    /// they no longer react.
    void RelayPopupEventsTo(const Handle<FurnitureSlotController>& slot);
    void OnFurnitureSlotSecondaryViewPresented();
    void OnFurnitureSlotSecondaryViewDismissed();
    void HideAllFurnitureSlotBadgesExcept(const Handle<FurnitureSlotController>& slotWithBadge);
    void ShowAllFurnitureSlotBadges();

    Handle<FurnitureSlotEvents> roomPopulator;
    float fadeBadgeAnimationLengthInSeconds = 0.2f;

    ObservationSet homeEventObservations;
    Handle<FurnitureSlotController> selectedSlot;
    /// If this is true, the room doesn't start its focus effects when it next gets the focus. They are still running
    /// then, because the camera only returns from one of the room's furniture slots.
    bool skipRoomFocus = false;
    std::optional<ViewHash> roomViewHash;
};

} // namespace Pellory
