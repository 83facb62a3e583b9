/*
 * Follows furniture through the slots of rooms: swapping, putting away, buying, moving between
 * rooms, and looking at a neighbour's pieces. A test focuses a room, taps a slot and works in the
 * popup that opens, then compares the slot's content through `PieceIn`, which reads the client's
 * store. The numbers compared there are instance ids, which tell two pieces of the same kind
 * apart. Most steps depend on what the earlier ones left in the slot.
 */
#include "game/common/ui/view_presentor_utility.h"
#include "game/equipment/model/equipment_store.h"
#include "game/home/scene/home_scene_layer_manager.h"
#include "observation/prerequisites/basic_prerequisite.h"
#include "observation/prerequisites/basic_prerequisite_extension.h"
#include "tests/launch/room_fixture.h"

namespace Pellory {
namespace {

using enum EntityType;

// Opens for a slot that holds a piece. An empty slot leads straight to `list`, which is why the
// tests wait for different views after the same tap.
constexpr const char* preview = "Equipment/FurnitureSlotPreviewPopup";
constexpr const char* list = "Equipment/FurnitureSlotInventoryPopup";
constexpr const char* livingRoom = "Living Room";
const std::string seat = "living_room_seat";
constexpr int mabel = 1;

class FurnitureSlotLaunch : public RoomLaunchTest {
protected:
    /// Returns the id of the piece of furniture in this slot, or 0 if the slot is empty.
    static int64_t PieceIn(EntityType wearer, int wearerId, const std::string& slotId) {
        const auto piece = EquipmentStore::Instance().GetEquipmentInSlot(wearer, wearerId, slotId);
        return piece ? piece->instanceId : 0;
    }
};

TEST_F(FurnitureSlotLaunch, ASeatIsSwappedPutAwayAndBought) {
    StartNewGame();
    Focus(livingRoom);
    TapSlot(livingRoom, seat);
    player.WaitForView(preview);
    player.SaveScreenshot("furniture_slot");
    player.Tap("Swap");
    player.WaitForView(list);
    // Several sofas can carry this name, so the level selects the spare one. It is instance 12,
    // which the wait below expects in the slot.
    player.TapInCell("Lv 2", "Sagging Sofa");
    player.SaveScreenshot("furniture_candidate");
    player.Tap("Details");
    player.WaitForView("Equipment/FurnitureDetailDialog");
    player.PressBack();
    player.TapInCell("Lv 2", "Sagging Sofa");
    player.Tap("Swap");
    Await([] { return PieceIn(Land, 1, seat) == 12; });
    player.WaitForView("Home/MainRoomOverlay");
    EXPECT_FALSE(player.SeesView(preview));
    Play(1);
    player.SaveScreenshot("furniture_swapped");

    TapSlot(livingRoom, seat);
    player.Tap("Put Away");
    player.WaitForView("Home/MainRoomOverlay");
    EXPECT_EQ(PieceIn(Land, 1, seat), 0);
    TapSlot(livingRoom, seat);
    player.WaitForView(list);
    player.SaveScreenshot("furniture_empty_slot");
    player.Tap("Recycle");
    player.WaitForView("Inventory/ChooseRecycleDialog");
    // The choice is narrowed to pieces for the slot it was opened from, so sofas are offered and
    // lamps aren't.
    EXPECT_TRUE(player.Sees("Sagging Sofa"));
    EXPECT_FALSE(player.Sees("Floor Lamp")) << "which does not fit here";
    player.SaveScreenshot("furniture_slot_mass_recycle");
    player.PressBack();
    player.Tap("Store");
    player.Tap("Sagging Sofa");
    player.SaveScreenshot("furniture_product");
    player.Tap("Details");
    player.WaitForView("Equipment/FurnitureProductInfo");
    player.SaveScreenshot("furniture_product_info");
    player.PressBack();
    player.Tap("Sagging Sofa");
    // Keeps the node, so that both taps hit the same button in quick succession, before the
    // purchase has been answered. Exactly one request may go out.
    const SceneNode& buy = player.Find("Buy");
    player.input.Tap(buy);
    player.input.Tap(buy);
    // The purchase goes straight into the slot it was started from, as instance 18.
    Await([] { return PieceIn(Land, 1, seat) == 18; });
    EXPECT_EQ(CountRequests("game/equipment/land/buy"), 1);
    player.WaitForView("Home/MainRoomOverlay");
    Play(1);
    player.SaveScreenshot("furniture_bought");
    // The texts of the room are kept to compare them with those after a restart. Countdowns are
    // left out because they move on in between, and the order doesn't matter.
    const std::vector<std::string> before = TextsWithoutCountdowns();
    Quit();

    Launch();
    AwaitGame();
    EXPECT_EQ(PieceIn(Land, 1, seat), 18);
    Focus(livingRoom);
    Play(1);
    EXPECT_THAT(TextsWithoutCountdowns(), testing::UnorderedElementsAreArray(before));
}

TEST_F(FurnitureSlotLaunch, HeroesShareTheirFurniture) {
    StartNewGame();
    player.Tap("Floor Up");
    // Layer 1 is the upper floor; the living room is on layer 0.
    Await([] { return HomeSceneLayerManager::Instance().CurrentLayer() == 1; });
    Play(1);
    Focus("Blue Bedroom");
    player.WaitForView("Home/RazezeRoomOverlay");
    TapSlot("Blue Bedroom", "furniture_east");
    player.WaitForView(list);
    player.SaveScreenshot("furniture_empty_hero_slot");
    player.Tap("Oak Wardrobe");
    // The wardrobe, instance 10, stands in another room, so the game asks before taking it. "Leave
    // It" must leave this slot empty, and only "Move It" brings the piece over.
    player.Tap("Place");
    player.SaveScreenshot("furniture_take");
    EXPECT_FALSE(player.Sees("+5")) << "which the other room would lose";
    player.Tap("Leave It");
    EXPECT_EQ(PieceIn(Hero, mabel, "furniture_east"), 0);
    player.Tap("Place");
    player.Tap("Move It");
    Await([] { return PieceIn(Hero, mabel, "furniture_east") == 10; });
    player.WaitForView("Home/RazezeRoomOverlay");
    Play(1);
    player.SaveScreenshot("furniture_taken");
    TapSlot("Blue Bedroom", "furniture_east");
    player.Tap("Swap");
    player.WaitForView(list);
    // Choosing the piece that is already in the slot offers "Put Away" where another piece would
    // offer "Swap".
    player.Tap("Oak Wardrobe");
    player.Tap("Put Away");
    player.WaitForView("Home/RazezeRoomOverlay");
    EXPECT_EQ(PieceIn(Hero, mabel, "furniture_east"), 0);

    TapSlot("Blue Bedroom", "furniture_west");
    player.Tap("Swap");
    player.WaitForView(list);
    player.Tap("Four-poster Bed");
    // A piece above the hero's level can be chosen, but "Swap" only explains what is required. The
    // list stays open, and the search below goes on in it.
    EXPECT_TRUE(player.Sees("Mabel needs level 2"));
    player.Tap("Swap");
    AwaitText("Equipping this furniture requires level 2 Mabel.");
    player.SaveScreenshot("furniture_level_required");

    player.Tap("Search");
    player.Type("Search Text", "poster");
    player.Tap("Confirm");
    player.SaveScreenshot("furniture_search");
    EXPECT_FALSE(player.Sees("Single Bed"));
    player.Tap("Clear Search");
    EXPECT_TRUE(player.Sees("Single Bed"));
    // Each step back uncovers one view: from the list to the preview, to the room's overlay, and
    // then out of the room.
    player.PressBack();
    player.WaitForView(preview);
    player.PressBack();
    player.WaitForView("Home/RazezeRoomOverlay");
    player.PressBack();
    Play(1);
    EXPECT_FALSE(HomeCamera().IsFocused());
    player.SaveScreenshot("furniture_left");

    // A prerequisite asks for furniture of level 5 in the slot "living_room_seat". Opens the view that the game offers
    // if this prerequisite isn't met. The view must show this slot, even if the player is on another floor.
    const auto rule = New<BasicPrerequisite>();
    rule->type = PrerequisiteType::GREATER_EQUAL;
    rule->prerequisiteIdString = seat;
    rule->operand = 5;
    ViewPresentorUtility::PresentView(
        BasicPrerequisiteExtension::GetPrerequisiteNotMetActionParams(*rule, "max_equipment_progression_a_for_slot"));
    player.WaitForView(preview);
    // Lets the move to the other floor finish, to check that the popup survives it.
    Play(2);
    player.SaveScreenshot("furniture_from_afar");
    EXPECT_TRUE(player.SeesView(preview));
    // The player was still on layer 1 from "Floor Up", so 0 shows that presenting the view also
    // changed the floor.
    EXPECT_EQ(HomeSceneLayerManager::Instance().CurrentLayer(), 0);
    player.Tap("Close");
    player.WaitForView("Home/MainRoomOverlay");
}

TEST_F(FurnitureSlotLaunch, ANeighboursFurnitureIsOnlyLookedAt) {
    StartNewGame();
    VisitHazel();
    // This button marks the end of the journey to the neighbour, as "Collect" does for the way
    // home below.
    Await([&] { return player.CanTap("Leave"); });
    Play(1);
    Focus(livingRoom);
    TapSlot(livingRoom, seat);
    player.WaitForView(preview);
    player.SaveScreenshot("furniture_visit");
    EXPECT_FALSE(player.Sees("Swap"));
    player.Tap("Info");
    player.WaitFor("The pride of any room.");
    player.SaveScreenshot("furniture_visit_info");
    // The first step back closes the info, the second the preview.
    player.PressBack();
    player.PressBack();
    Play(1);
    EXPECT_FALSE(player.SeesView(preview));
    player.SaveScreenshot("furniture_visit_left");
    player.Tap("Leave");
    Await([&] { return player.CanTap("Collect"); });
}

} // namespace
} // namespace Pellory
