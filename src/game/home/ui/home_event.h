#pragma once

#include "runtime/callback.h"
#include "runtime/format.h"

namespace Pellory {

/// The events with which screens control a room in the home scene. The constants are keys of the `ObserverStore`, where
/// {0} stands for the id of the room. Setting a value under such a key raises the event.
class HomeEvent {
public:
    /// The event that moves the camera to the room with the id {0}, if the room's floor is visible. In the player's own
    /// home, it also opens the room's view. Its value is a `Ref<ShowRoomEventData>`, or null.
    static constexpr const char* SHOW_ROOM = "SHOW_ROOM_{0}";
    /// The event that selects a furniture slot in the room with the id {0}. Its value is a
    /// `Ref<SelectFurnitureSlotEventData>`.
    static constexpr const char* SELECT_FURNITURE_SLOT = "SELECT_FURNITURE_FOR_SLOT_{0}";
    /// The event that moves the camera from the selected furniture slot back to the room with the id {0}. Its value is
    /// ignored.
    static constexpr const char* HIDE_FURNITURE_SLOT = "HIDE_FURNITURE_FOR_SLOT_{0}";

    struct ShowRoomEventData : Object {
        ShowRoomEventData(bool showRoomUpgrade, Callback<> onShowRoom)
            : showRoomUpgrade(showRoomUpgrade), onShowRoom(std::move(onShowRoom)) {}

        /// If this is true, the room opens the view for its upgrade instead of the view with its controls. Bedrooms and
        /// other players' homes ignore this.
        bool showRoomUpgrade;
        /// This callback runs when the camera has reached the room. It need not be set.
        Callback<> onShowRoom;
    };

    struct SelectFurnitureSlotEventData : Object {
        SelectFurnitureSlotEventData(std::string roomId, bool isEquipmentEquipped)
            : roomId(std::move(roomId)), isEquipmentEquipped(isEquipmentEquipped) {}

        /// In spite of the name, this is the id of the slot.
        std::string roomId;
        bool isEquipmentEquipped;
    };

    static std::string GetShowRoomEventName(int roomId) { return Format(SHOW_ROOM, roomId); }
    static std::string GetSelectFurnitureSlotEventName(int roomId) { return Format(SELECT_FURNITURE_SLOT, roomId); }
    static std::string GetHideFurnitureSlotEventName(int roomId) { return Format(HIDE_FURNITURE_SLOT, roomId); }
};

} // namespace Pellory
