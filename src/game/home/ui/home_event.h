#pragma once

#include "runtime/callback.h"
#include "runtime/format.h"

namespace Pellory {

/// The keys of `ObserverStore` through which screens talk to a room of the home. A room goes by its land's id.
class HomeEvent {
public:
    /// Its value is a `Ref<ShowRoomEventData>`, or null.
    static constexpr const char* SHOW_ROOM = "SHOW_ROOM_{0}";
    /// Its value is a `Ref<SelectFurnitureSlotEventData>`.
    static constexpr const char* SELECT_FURNITURE_SLOT = "SELECT_FURNITURE_FOR_SLOT_{0}";
    /// Only the change matters.
    static constexpr const char* HIDE_FURNITURE_SLOT = "HIDE_FURNITURE_FOR_SLOT_{0}";

    struct ShowRoomEventData : Object {
        ShowRoomEventData(bool showRoomUpgrade, Callback<> onShowRoom)
            : showRoomUpgrade(showRoomUpgrade), onShowRoom(std::move(onShowRoom)) {}

        /// A main room of the player's own then shows its upgrade in place of its overlay.
        bool showRoomUpgrade;
        /// Runs once the room has the focus. May be unset.
        Callback<> onShowRoom;
    };

    struct SelectFurnitureSlotEventData : Object {
        SelectFurnitureSlotEventData(std::string roomId, bool isEquipmentEquipped)
            : roomId(std::move(roomId)), isEquipmentEquipped(isEquipmentEquipped) {}

        /// The id of the slot.
        std::string roomId;
        bool isEquipmentEquipped;
    };

    static std::string GetShowRoomEventName(int roomId) { return Format(SHOW_ROOM, roomId); }
    static std::string GetSelectFurnitureSlotEventName(int roomId) { return Format(SELECT_FURNITURE_SLOT, roomId); }
    static std::string GetHideFurnitureSlotEventName(int roomId) { return Format(HIDE_FURNITURE_SLOT, roomId); }
};

} // namespace Pellory
