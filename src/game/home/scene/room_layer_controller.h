#pragma once

#include "engine/scene/component.h"
#include "runtime/enum_names.h"

namespace Pellory {

class AbstractRoomController;
class HomeStoreAdapter;

NAMED_ENUM(LayerType, Unknown = -1, Main = 1, Razeze = 2);

/// One floor of the home, which passes everything on to its rooms.
class RoomLayerController : public Component {
public:
    /// What moves when the floor does: its own node, unless another is given.
    SceneNode& LayerTransform() const { return layerTransform ? *layerTransform : Node(); }
    LayerType GetLayerType() const { return layerType; }

    void EnableUI();
    void DisableUI();
    void EnableUIInteraction();
    void DisableUIInteraction();
    void SetUIOpacity(float alpha);

    /// These two concern only main rooms.
    void SetHomeStoreAdapter(const Ref<HomeStoreAdapter>& adapter);
    void PreloadWidgets();

    /// `layerNum` counts the floors of its type.
    virtual void Setup(int /*layerNum*/) {}
    virtual void Teardown() {}

    void OnRoomFocus(Handle<AbstractRoomController> selectedRoom);
    void OnRoomUnfocus();
    void AbandonFurnitureSlots();

    static void Describe(Fields<RoomLayerController>& fields);
    /// Takes the rooms beneath it, unless data lists them.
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
