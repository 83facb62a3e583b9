/*
 * Gives furniture away while visiting a neighbour, through choice, message and sending. The server
 * first refuses a gift, then breaks off its answer to another, and the client has to cope with
 * both. `CountOf` shows in the client's store whether a piece has really left the player.
 */
#include "game/equipment/model/equipment_store.h"
#include "game/groups/ui/gifts/gift_service.h"
#include "tests/launch/room_fixture.h"

namespace Pellory {
namespace {

class GivingFurnitureLaunch : public RoomLaunchTest {
protected:
    // Counts by kind, not by instance: `equipmentId` is shared by equal pieces.
    static auto CountOf(int equipmentId) {
        const std::vector<Ref<UserEquipmentInstance>> pieces =
            EquipmentStore::Instance().userEquipmentInstances.Values();
        return std::ranges::count(pieces, equipmentId, [](const auto& piece) { return piece->equipmentId; });
    }

    /// Waits for the popup in which the player can add a message to a gift, and types the message.
    void Write(const std::string& message) {
        player.WaitForView("Social/GiftMessagePopup");
        player.Type("Message", message);
    }
};

TEST_F(GivingFurnitureLaunch, FurnitureIsGivenToANeighbourDuringAVisit) {
    StartNewGame({.livingRoom = 2});
    OpenHazelsProfile();
    EXPECT_FALSE(player.Sees("Gift"));
    // The profile is already open, so the button has to appear there once the living room goes
    // from level 2 to 3.
    server.SetLivingRoom(3);
    Await(&GiftService::IsGiftingUnfolded);
    player.Tap("Gift");
    player.WaitForView("Social/ChooseGiftDialog");
    player.SaveScreenshot("give_items");

    constexpr const char* sendPath = "game/gift/send_gift_request/";
    player.Tap("Home");
    EXPECT_FALSE(player.Sees("Sagging Sofa")) << "which nobody gives away";
    player.Tap("Seaside Print");
    player.WaitFor("Details");
    player.SaveScreenshot("give_preview");
    player.Tap("Details");
    player.WaitForView("Equipment/FurnitureDetailDialog");
    player.PressBack();
    player.Tap("Gift");
    player.Tap("OK");
    Write("It has <b>character</b> 🎉");
    player.SaveScreenshot("give_message");
    server.Inject(sendPath, LocalServer::Fault::Refuse("They have no wall left."));
    player.Tap("Send");
    player.WaitFor("They have no wall left.");
    player.SaveScreenshot("give_refusal");
    player.Tap("Okay");
    // A refusal must not cost the player the typed message.
    EXPECT_TRUE(player.Sees("It has <b>character</b> 🎉"));
    player.PressBack();

    constexpr int print = 1004, bed = 2002;
    player.Tap("Seaside Print");
    player.Tap("Gift");
    player.SaveScreenshot("give_confirmation");
    player.Tap("OK");
    Write("For your evenings.");
    // The connection breaks within the answer. The gift must still be reported as sent, and the
    // print must leave the store.
    server.Inject(sendPath, LocalServer::Fault::DropInBody());
    player.Tap("Send");
    player.WaitFor("The gift has been sent!");
    Await([&] { return CountOf(print) == 0 && !player.Sees("Details"); });

    player.PressBack();
    player.SaveScreenshot("give_visit");
    player.Tap("Gift");
    player.Tap("Razezes");
    player.SaveScreenshot("give_razezes");
    player.Tap("Bed");
    player.Tap("Four-poster Bed");
    player.Tap("Gift");
    // Unlike the print, the bed goes to the message popup without an "OK" in between. It is sent
    // with no message.
    player.WaitForView("Social/GiftMessagePopup");
    player.Tap("Send");
    Await([&] { return CountOf(bed) == 0 && !player.SeesView("Social/GiftMessagePopup"); });
    player.SaveScreenshot("give_sent");
    player.PressBack();
    player.Tap("Leave");
    Await([&] { return player.CanTap("Menu"); });
}

} // namespace
} // namespace Pellory
