/*
 * These helpers find rooms and furniture in the scene and turn their positions into taps on the
 * screen. TapSlot and Focus both end in TapInScene, and VisitHazel builds on OpenHazelsProfile.
 */
#include "tests/launch/room_fixture.h"

#include "engine/camera/camera.h"
#include "engine/scene/scene_manager.h"
#include "game/home/scene/home_scene_layer_manager.h"
#include "game/home/ui/main_room_populator.h"

namespace Pellory {

SceneNode& RoomLaunchTest::Room(std::string_view name) {
    const HomeSceneLayerManager& floors = HomeSceneLayerManager::Instance();
    // On floor 0, the rooms are siblings of the node that holds the populator. On other floors,
    // they are looked up in the last child of the floors' node. The name must exist there, because
    // the result is dereferenced.
    if (floors.CurrentLayer() == 0)
        return *SceneManager::FindComponent<MainRoomPopulator>()->Node().Parent()->Find(name);
    return *floors.Node().Child(floors.Node().ChildCount() - 1).Find(name);
}

std::string RoomLaunchTest::ModelIn(std::string_view room, std::string_view slotId) {
    const DictionaryRef slots =
        Room(room).GetComponent<MainRoomPopulator>()->GetData().Get("furniture_slots").AsDictionary();
    return slots.Get(slotId).AsDictionary().Get("slot_prefab").AsOrDefault<std::string>();
}

std::vector<std::string> RoomLaunchTest::TextsWithoutCountdowns() const {
    std::vector<std::string> texts = player.ShownTexts();
    // Removes texts such as "38s". An empty text fails the first condition, so front() is never
    // called on it.
    std::erase_if(texts, [](const std::string& text) { return text.ends_with('s') && text.front() <= '9'; });
    return texts;
}

void RoomLaunchTest::TapInScene(const SceneNode& node, Vector3 offset) {
    player.input.Tap(HomeCamera().cameraComponent->WorldToScreenPoint(node.Position() + offset).XY());
    player.Settle();
    Play(0.5);
}

void RoomLaunchTest::TapSlot(std::string_view room, const std::string& slotId) {
    // Aims one unit above the slot's node.
    TapInScene(*Room(room).Find("Slots/" + slotId), {0, 1, 0});
}

void RoomLaunchTest::OpenHazelsProfile() {
    const std::string invitation = "Come and see me!";
    // Lets Hazel send the message herself, which gives the chat a cell with her picture to tap.
    server.Perform(900001, "game/message/v2/send_global_message/", {{"message", invitation}});
    player.Tap("Chat");
    player.Tap("City");
    player.WaitFor(invitation);
    player.TapInCell(invitation, "Avatar");
    Await([&] { return player.CanTap("Visit"); });
}

void RoomLaunchTest::VisitHazel() {
    OpenHazelsProfile();
    player.input.Tap(player.Find("Visit"));
}

} // namespace Pellory
