/*
 * Improves and recycles furniture, both from the inventory and from the slot where a piece stands.
 * Each test starts a new game and relies on what that game contains: known pieces, instance ids
 * and an amount of coins. Taps drive the client, and the outcome is read from the client's
 * `EquipmentStore`, from the server's saved state, or from the texts on the screen. The last test
 * makes the server drop the upgrade request to see how the client treats a second attempt.
 */
#include "game/equipment/model/equipment_store.h"
#include "tests/launch/room_fixture.h"

namespace Pellory {
namespace {

class FurnitureCareLaunch : public RoomLaunchTest {
protected:
    // Instance id of the Seaside Print in a new game. The path
    // "user_equipment_instances.3.attached_slot_id" below names the same piece, so both must
    // change together.
    static constexpr int print = 3;

    void OpenInventory(const std::string& tab) {
        player.Tap("Menu");
        player.Tap("Inventory");
        player.Tap(tab);
    }

    void ShowSlot(const std::string& slot) {
        player.Tap("Slot");
        player.Tap(slot);
    }

    void Search(const std::string& text) {
        player.Tap("Search");
        player.Type("Search Text", text);
        player.Tap("Confirm");
    }

    static int CountPieces() { return EquipmentStore::Instance().userEquipmentInstances.Count(); }

    // The member pointer chooses the counter to watch: `aProgression` rises with "Level Up",
    // `bProgression` with "Tier Up". The comparison is exact, so a call must name the very next
    // value.
    void AwaitPrint(int UserEquipmentInstance::* track, int value) {
        Await([=] { return EquipmentStore::Instance().userEquipmentInstances.At(print).Get()->*track == value; });
        player.Settle();
    }
};

TEST_F(FurnitureCareLaunch, APieceIsFoundImprovedUntilItsRoomIsTooSimpleAndRecycled) {
    StartNewGame();
    OpenInventory("Home");
    player.SaveScreenshot("furniture_inventory");
    ShowSlot("Lamp");
    EXPECT_FALSE(player.Sees("Seaside Print"));
    // The search works within the chosen slot. The print isn't a lamp, so nothing matches until
    // the slot is set back to "All"; there "PRINT" finds it, whatever the case.
    Search("print");
    player.WaitFor("No matching items were found");
    player.Tap("Continue");
    player.PressBack();
    ShowSlot("All");
    Search("PRINT");
    player.WaitFor("Clear Search");
    player.SaveScreenshot("furniture_inventory_search");
    EXPECT_FALSE(player.Sees("Floor Lamp"));

    player.Tap("Seaside Print");
    player.SaveScreenshot("furniture_detail_level");
    player.Tap("Level Up");
    AwaitPrint(&UserEquipmentInstance::aProgression, 2);
    player.Tap("Level Up");
    AwaitPrint(&UserEquipmentInstance::aProgression, 3);
    player.Tap("Tier");
    player.SaveScreenshot("furniture_detail_tier");
    EXPECT_EQ(std::ranges::count(player.ShownTexts(), "→"), 1) << "a tier raises the highest level only";
    player.Tap("Tier Up");
    AwaitPrint(&UserEquipmentInstance::bProgression, 2);
    player.SaveScreenshot("furniture_detail_best_tier");

    player.Tap("Level");
    player.Tap("Level Up");
    player.WaitFor("Level Up This Furniture?");
    player.SaveScreenshot("furniture_level_up_warning");
    player.Tap("Cancel");
    // The first tap only brings back the warning that was just cancelled. The second confirms it,
    // and only then does the level go from 3 to 4.
    player.Tap("Level Up");
    player.Tap("Level Up");
    AwaitPrint(&UserEquipmentInstance::aProgression, 4);
    // The print has outgrown its room at level 4, so the server must have taken it out of its
    // slot.
    EXPECT_TRUE(server.Saved("user_equipment_instances.3.attached_slot_id").IsNull());

    player.SaveScreenshot("furniture_upgraded_toast");
    Await([&] { return player.CanTap("Info"); });
    player.Tap("Info");
    player.SaveScreenshot("furniture_info");
    player.PressBack();
    player.Tap("Recycle");
    player.SaveScreenshot("furniture_detail_recycle");
    player.Tap("Recycle Furniture");
    player.SaveScreenshot("furniture_recycle_last");
    player.Tap("Recycle");
    player.SaveScreenshot("furniture_recycle_confirmation");
    player.Tap("Recycle");
    player.WaitFor("You Got");
    player.SaveScreenshot("furniture_recycled");
    player.Tap("Continue");
    EXPECT_FALSE(player.SeesView("Equipment/FurnitureDetailDialog"));
    // From 2000, the four upgrades above (three levels and one tier) are paid and 120 comes back
    // for recycling, which leaves 1560.
    EXPECT_EQ(server.Saved("resources.1.amount"), 2000 - 80 - 120 - 200 - 160 + 120);
}

TEST_F(FurnitureCareLaunch, ManyPiecesAreRecycledAtOnceAndStayGone) {
    StartNewGame();
    const int before = CountPieces();
    OpenInventory("Razezes");
    player.SaveScreenshot("furniture_inventory_heroes");
    player.Tap("Home");
    player.Tap("Recycle");
    player.WaitFor("Recycle from the Home");
    // The level picks the cell, and the lamp inside it is tapped.
    player.TapInCell("Lv 3", "Floor Lamp");
    player.Tap("Sagging Sofa");
    player.SaveScreenshot("furniture_mass_recycle_in_use");
    player.Tap("OK");
    player.SaveScreenshot("furniture_mass_recycle");
    player.Tap("Recycle");
    player.SaveScreenshot("furniture_mass_recycle_confirmation");
    player.Tap("Confirm");
    player.WaitFor("You Got");
    player.SaveScreenshot("furniture_mass_recycled");
    EXPECT_FALSE(player.SeesView("Inventory/MassRecycleConfirmationPopup"));

    // After the restart the client builds its store anew, so pieces that had vanished only from
    // the old process would be counted again. The lamp and the sofa make the 2.
    Quit();
    Launch();
    AwaitGame();
    EXPECT_EQ(CountPieces(), before - 2);
}

TEST_F(FurnitureCareLaunch, FromItsSlotAPieceIsImprovedAndRecycled) {
    StartNewGame();
    Focus("Living Room");
    TapSlot("Living Room", "living_room_seat");
    player.Tap("Level Up");
    player.WaitForView("Equipment/FurnitureUpgradePopup");
    player.Tap("Level Up");
    AwaitText("Sagging Sofa upgraded to level 2");
    player.SaveScreenshot("furniture_slot_level_up");
    player.PressBack();
    player.SaveScreenshot("furniture_slot_levelled");
    player.Tap("Tier Up");
    player.WaitForView("Equipment/FurnitureUpgradePopup");
    player.SaveScreenshot("furniture_slot_tier_up");
    // The tier popup is only looked at; the sofa stays as it is until it is recycled.
    player.PressBack();
    player.Tap("Recycle");
    player.SaveScreenshot("furniture_slot_recycle");
    player.Tap("Recycle Furniture");
    player.WaitFor("Recycle This Furniture?");
    player.Tap("Recycle");
    // Instance 1 is the sofa in this slot.
    Await([] { return !EquipmentStore::Instance().userEquipmentInstances.Contains(1); });
    player.WaitFor("Empty Slot");
    player.SaveScreenshot("furniture_slot_recycled");
    player.PressBack();
    player.WaitForView("Home/MainRoomOverlay");
    Play(1);
    player.SaveScreenshot("furniture_slot_left");

    TapSlot("Living Room", "living_room_picture");
    player.Tap("Recycle");
    player.Tap("Recycle Furniture");
    player.WaitFor("Recycle Your Last Piece?");
    player.Tap("Keep It");
    // Three views lie over the room after "Keep It". Once they are closed, the camera has to let
    // go of the room too, or the menu would stay out of reach.
    for (int view = 0; view < 3; ++view)
        player.PressBack();
    Play(1);
    EXPECT_FALSE(HomeCamera().IsFocused());
    EXPECT_TRUE(player.CanTap("Menu"));
}

TEST_F(FurnitureCareLaunch, AnUpgradeThatIsAskedForAgainInAnOutageIsMadeOnce) {
    const auto levelUp = [this] {
        OpenInventory("Home");
        player.Tap("Seaside Print");
        player.Tap("Level Up");
        Play(4);
    };
    StartNewGame();
    // The fault stays until `ClearFaults`, so repeated attempts of the client are lost as well.
    server.Inject("game/equipment/land/apply_xp_and_upgrade_progression_level", LocalServer::Fault::Drop(),
                  LocalServer::Server::always);
    levelUp();
    // Goes back as often as needed, since the number of open views depends on how the client
    // reacts to the outage.
    while (!player.CanTap("Menu"))
        player.PressBack();
    // The first upgrade is still unanswered, so asking again must lead to the message that the
    // game is working on it.
    levelUp();
    EXPECT_TRUE(player.Sees("The game is still working on this. Please wait a moment."));
    player.Tap("Okay");
    server.ClearFaults();
    // Gives the pending upgrade time to get through. A second one sent along with it could be
    // answered with the message checked below.
    Play(30);
    EXPECT_FALSE(player.Sees("Something on this screen has changed in the meantime. Please try again."));
    log.TakeErrors();
}

} // namespace
} // namespace Pellory
