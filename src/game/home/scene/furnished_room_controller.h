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

/// What main rooms and heroes' rooms share: a screen that is open while the room is focused, furniture slots
/// that borrow the camera from it, and the home events of a land.
class FurnishedRoomController : public AbstractRoomController {
public:
    /// A key that matches no slot is ignored.
    void OnFurnitureSlotSelected(const std::string& slotKey, bool isEquipped);
    /// Brings the camera and the screen back to the room.
    void OnFurnitureSlotHidden();
    /// Ends the focus that the room kept for a selected slot, without coming back to it.
    void AbandonFurnitureSlot();
    /// Null when there is none.
    Handle<FurnitureSlotController> GetFurnitureSlotController(std::string_view slotKey) const;

    static void Describe(Fields<FurnishedRoomController>& fields);
    /// Takes the populator of its node, and the slots beneath it.
    static void Wire(FurnishedRoomController& room);

protected:
    void OnRoomWillFocus() override;
    void OnRoomWillLoseFocus() override;

    /// `data` may be null.
    virtual void ShowRoom(const Ref<HomeEvent::ShowRoomEventData>& data);
    /// Runs at every focus, also at the return from a slot.
    virtual void PresentRoomScreen() = 0;
    /// Runs when the room gains and loses the focus, but not while one of its slots has it.
    virtual void OnFocusEffectsChanged(bool isFocused) = 0;
    virtual bool KeepsBadgeOfSelectedSlot() const = 0;

    /// In place of any land's that it observed before.
    void ObserveHomeEvents(std::optional<int> landId);
    /// The view goes when the room loses the camera, and the room lets go of the camera when the view is dismissed.
    void PresentWhileFocused(const ViewLayerPair& view, const ValueList& args);

    std::vector<Handle<FurnitureSlotController>> slotControllers;

private:
    void OnShowRoomEvent(const Value& previous, const Value& data);
    void SelectFurnitureSlot(const Value& previous, const Value& data);
    void HideFurnitureSlot(const Value&, const Value&) { OnFurnitureSlotHidden(); }

    /// False when none was selected.
    bool DeselectSlot();
    /// Null disconnects them.
    void RelaySlotEventsTo(const Handle<FurnitureSlotController>& slot);
    void OnFurnitureSlotSecondaryViewPresented();
    void OnFurnitureSlotSecondaryViewDismissed();
    void HideAllFurnitureSlotBadgesExcept(const Handle<FurnitureSlotController>& kept);
    void ShowAllFurnitureSlotBadges();

    Handle<FurnitureSlotEvents> roomPopulator;
    float fadeBadgeAnimationLengthInSeconds = 0.2f;

    ObservationSet homeEvents;
    Handle<FurnitureSlotController> selectedSlot;
    /// The next focus is a return from a slot.
    bool skipRoomFocus = false;
    std::optional<ViewHash> roomViewHash;
};

} // namespace Pellory
