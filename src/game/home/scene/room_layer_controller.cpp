/*
 * Passes calls for a whole floor on to the rooms in `roomControllers`. Changes of UI state and
 * focus reach every room in the list, while the store adapter, preloading and the abandoning of
 * slots go to rooms of a matching class, which `RoomsOfType` collects anew for each call. The list
 * comes from the described fields, or from `Wire` if they leave it empty.
 */
#include "game/home/scene/room_layer_controller.h"

#include "engine/data/type_registry.h"
#include "game/home/scene/main_room_controller.h"
#include "runtime/fields.h"

#include <algorithm>

namespace Pellory {

void RoomLayerController::EnableUI() {
    std::ranges::for_each(roomControllers, &AbstractRoomController::EnableUI);
}

void RoomLayerController::DisableUI() {
    std::ranges::for_each(roomControllers, &AbstractRoomController::DisableUI);
}

void RoomLayerController::EnableUIInteraction() {
    std::ranges::for_each(roomControllers, &AbstractRoomController::EnableInteraction);
}

void RoomLayerController::DisableUIInteraction() {
    std::ranges::for_each(roomControllers, &AbstractRoomController::DisableInteraction);
}

void RoomLayerController::SetUIOpacity(float alpha) {
    for (const Handle<AbstractRoomController>& room : roomControllers)
        room->SetUIOpacity(alpha);
}

void RoomLayerController::SetHomeStoreAdapter(const Ref<HomeStoreAdapter>& adapter) {
    for (const Handle<MainRoomController>& room : RoomsOfType<MainRoomController>())
        room->SetHomeStoreAdapter(adapter);
}

void RoomLayerController::PreloadWidgets() {
    std::ranges::for_each(RoomsOfType<MainRoomController>(), &MainRoomController::PreloadWidgets);
}

void RoomLayerController::OnRoomFocus(Handle<AbstractRoomController> selectedRoom) {
    // If the selected room isn't on this floor, no room matches and the whole floor goes out of
    // focus.
    for (const Handle<AbstractRoomController>& room : roomControllers)
        room->OnFocusChanged(room == selectedRoom ? FocusState::Focused : FocusState::OutOfFocus);
}

void RoomLayerController::OnRoomUnfocus() {
    for (const Handle<AbstractRoomController>& room : roomControllers)
        room->OnFocusChanged(FocusState::Normal);
}

void RoomLayerController::AbandonFurnitureSlots() {
    // This includes the main rooms, because `MainRoomController` derives from
    // `FurnishedRoomController`.
    std::ranges::for_each(RoomsOfType<FurnishedRoomController>(), &FurnishedRoomController::AbandonFurnitureSlot);
}

void RoomLayerController::Describe(Fields<RoomLayerController>& fields) {
    fields.Add("layerTransform", &RoomLayerController::layerTransform)
        .Add("layerType", &RoomLayerController::layerType)
        .Add("roomControllers", &RoomLayerController::roomControllers);
}

void RoomLayerController::Wire(RoomLayerController& layer) {
    // A list with even one room is taken as complete and isn't extended. The search includes
    // inactive nodes, so rooms that are hidden at this moment still receive later calls.
    if (layer.roomControllers.empty())
        layer.roomControllers = layer.Node().GetComponentsInChildren<AbstractRoomController>(Inactive::Include);
}

const Registration roomLayerController([](TypeRegistry& types) {
    types.Add<RoomLayerController>()
        .Wire(&RoomLayerController::Wire)
        .Method("OnRoomFocus", &RoomLayerController::OnRoomFocus)
        .Method("OnRoomUnfocus", &RoomLayerController::OnRoomUnfocus);
});

} // namespace Pellory
