/*
 * Takes a sofa through the inventory: it is found by slot and text, improved until it is too grand
 * for its place, and recycled, and two more pieces then go together. The steps build on each
 * other, since the chosen slot and the search text stay in force until they are changed. Waits on
 * EquipmentStore tell when a change has reached the client, and a second launch shows that it
 * lasts.
 */
#include "game/equipment/model/equipment_store.h"
#include "tests/journeys/launch_fixture.h"

namespace Pellory {
namespace {

class FurnitureCareJourney : public LaunchTest {
protected:
    static constexpr int sofa = 1;

    void OpenInventory(const std::string& tab) {
        player.Tap("Menu");
        player.Tap("Inventory");
        player.Tap(tab);
    }

    void Search(const std::string& text) {
        player.Tap("Search");
        player.Type("Search Text", text);
        player.Tap("Confirm");
    }

    // The pointer to a member names the value that the button raises, so the same steps serve
    // levels and tiers. The wait ends only at exactly the given value.
    void Improve(const std::string& button, int UserEquipmentInstance::* track, int value) {
        player.Tap(button);
        Await([=] { return EquipmentStore::Instance().userEquipmentInstances.At(sofa).Get()->*track == value; });
        player.Settle();
    }
};

TEST_F(FurnitureCareJourney, APieceIsFoundImprovedUntilItsRoomIsTooSimpleAndRecycled) {
    StartNewGame();
    OpenInventory("Home");
    player.SaveScreenshot("furniture_inventory");
    player.Tap("Slot");
    player.Tap("Lamp");
    EXPECT_FALSE(player.Sees("Sagging Sofa"));
    // The slot still shows lamps only, so the sofa is not found. Under "All" it is, even in
    // capitals, as the search ignores case.
    Search("sofa");
    player.WaitFor("No matching items were found");
    player.Tap("Continue");
    player.PressBack();
    player.Tap("Slot");
    player.Tap("All");
    Search("SOFA");
    player.WaitFor("Clear Search");
    player.SaveScreenshot("furniture_inventory_search");
    EXPECT_FALSE(player.Sees("Floor Lamp"));

    player.Tap("Sagging Sofa");
    player.WaitFor("Furniture Detail");
    player.Settle();
    player.SaveScreenshot("furniture_detail_level");
    Improve("Level Up", &UserEquipmentInstance::aProgression, 2);
    Improve("Level Up", &UserEquipmentInstance::aProgression, 3);
    player.Tap("Tier");
    player.SaveScreenshot("furniture_detail_tier");
    Improve("Tier Up", &UserEquipmentInstance::bProgression, 2);
    player.SaveScreenshot("furniture_detail_best_tier");

    player.Tap("Level");
    player.Tap("Level Up");
    player.WaitFor("Too Grand for Its Place");
    player.SaveScreenshot("furniture_level_up_warning");
    player.Tap("Cancel");
    // After the cancelling, the first tap brings the warning back and the second accepts it.
    player.Tap("Level Up");
    player.Tap("Level Up");
    Await([=] { return EquipmentStore::Instance().userEquipmentInstances.At(sofa)->aProgression == 4; });
    // With level 4 the sofa has lost its place, so the server keeps no slot for it.
    EXPECT_TRUE(server.Saved("user_equipment_instances.1.attached_slot_id").IsNull());

    // The toast lies over it at first.
    Await([&] { return player.CanTap("Info"); });
    player.Tap("Info");
    player.WaitFor("Plain, sturdy and well loved.");
    player.SaveScreenshot("furniture_info");
    player.PressBack();
    player.Tap("Recycle");
    player.SaveScreenshot("furniture_detail_recycle");
    player.Tap("Recycle It");
    player.SaveScreenshot("furniture_recycle_confirmation");
    player.Tap("Recycle");
    Await([] { return EquipmentStore::Instance().userEquipmentInstances.Count() == 16; });
    player.Settle();
    player.SaveScreenshot("furniture_recycled");
    player.PressBack();
    EXPECT_FALSE(player.SeesView("Equipment/FurnitureDetailDialog"));

    player.Tap("Clear Search");
    player.Tap("Recycle");
    player.WaitFor("Recycle from the Home");
    player.Tap("Floor Lamp");
    player.SaveScreenshot("furniture_mass_recycle_in_use");
    player.Tap("OK");
    player.Tap("Seaside Print");
    player.Tap("OK");
    player.SaveScreenshot("furniture_mass_recycle");
    player.Tap("Recycle");
    player.SaveScreenshot("furniture_mass_recycle_confirmation");
    player.Tap("Confirm");
    // Two pieces were chosen, so 16 become 14.
    Await([] { return EquipmentStore::Instance().userEquipmentInstances.Count() == 14; });
    player.Settle();
    player.SaveScreenshot("furniture_mass_recycled");
    EXPECT_FALSE(player.SeesView("Inventory/MassRecycleConfirmationPopup"));

    Quit();
    Launch();
    AwaitGame();
    EXPECT_EQ(EquipmentStore::Instance().userEquipmentInstances.Count(), 14);
}

} // namespace
} // namespace Pellory
