#pragma once

#include "engine/scene/component.h"
#include "runtime/enum_names.h"

namespace Pellory {

class AbstractRoomController;
class HomeStoreAdapter;

NAMED_ENUM(LayerType, Unknown = -1, Main = 1, Razeze = 2);

/// One floor of the home, with its rooms.
class RoomLayerController : public Component {
public:
    /// The node that moves when the floor changes. This is the component's own node, unless the XML names another one.
    SceneNode& LayerTransform() const { return layerTransform ? *layerTransform : Node(); }
    LayerType GetLayerType() const { return layerType; }

    void EnableUI();
    void DisableUI();
    void EnableUIInteraction();
    void DisableUIInteraction();
    void SetUIOpacity(float alpha);

    /// This and the next function affect the main rooms of the floor, but no bedrooms.
    void SetHomeStoreAdapter(const Ref<HomeStoreAdapter>& adapter);
    void PreloadWidgets();

    /// Shows the rooms of a floor. `layerNum` is 0 for the main floor. Floors with bedrooms are counted separately,
    /// also from 0.
    virtual void Setup(int /*layerNum*/) {}
    virtual void Teardown() {}

    void OnRoomFocus(Handle<AbstractRoomController> selectedRoom);
    void OnRoomUnfocus();
    void AbandonFurnitureSlots();

    static void Describe(Fields<RoomLayerController>& fields);
    /// If the XML doesn't list the rooms of this floor, uses all rooms below the component's node.
    static void Wire(RoomLayerController& layer);

protected:
    template <class Room>
    std::vector<Handle<Room>> RoomsOfType() const {
        std::vector<Handle<Room>> rooms;
        for (const Handle<AbstractRoomController>& room : roomControllers) {
            if (Handle<Room> match = room.As<Room>())
                rooms.push_back(std::move(match));
        }
        return rooms;
    }

private:
    std::vector<Handle<AbstractRoomController>> roomControllers;
    Handle<SceneNode> layerTransform;
    LayerType layerType = LayerType::Unknown;
};

} // namespace Pellory
