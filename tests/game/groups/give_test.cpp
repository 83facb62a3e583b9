/*
 * Checks both steps of giving: choosing a piece of furniture, then writing the message and sending
 * the gift. The first dialog gets its recipient from BuildArgs, and the message popup also gets
 * the reward's type, its id and, for furniture, the instance. Ownership arrives as server answers,
 * so the tests can change it while a dialog is open.
 */
#include "engine/scene/scene_manager.h"
#include "game/core/records/other_user.h"
#include "game/core/records/user.h"
#include "game/groups/ui/choose_gift_populator.h"
#include "game/groups/ui/gifts/gift_message_populator.h"
#include "tests/game/equipment/furniture_fixture.h"

namespace Pellory {
namespace {

class GiveTest : public FurnitureTest {
protected:
    static Ref<OtherUser> Hazel() {
        const auto hazel = New<OtherUser>();
        hazel->user = New<User>();
        hazel->user->userId = 7;
        // The tags are part of the name on purpose: a later test expects to see them as plain
        // characters, not as formatting.
        hazel->user->username = "<b>Hazel</b>";
        return hazel;
    }
};

TEST_F(GiveTest, OnePreviewIsOpenAtATimeUntilTheFurnitureChanges) {
    Own(1, lamp);
    Own(2, velvetSofa);
    Own(4, sofa);
    Present({"Social/ChooseGiftDialog", "dialog"}, ChooseGiftPopulator::BuildArgs(Hazel()));
    player.Tap("Razezes");
    EXPECT_TRUE(player.Sees("You don't have any bedroom furniture to give away."));
    player.Tap("Home");
    // Returning to the lamp shows that a preview can be reopened. Exactly one Gift button each
    // time proves that the earlier preview closed.
    for (const char* piece : {"Floor Lamp", "Velvet Sofa", "Floor Lamp"}) {
        player.Tap(piece);
        EXPECT_TRUE(player.CanTap("Gift"));
        EXPECT_EQ(std::ranges::count(player.ShownTexts(), "Gift"), 1);
    }
    EXPECT_FALSE(player.Sees("Sagging Sofa")) << "nobody may give that away";
    player.Tap("Back");
    EXPECT_FALSE(player.Sees("Gift"));
    player.Tap("Floor Lamp");
    player.Tap("All");
    player.Tap("Seat");
    EXPECT_FALSE(player.Sees("Gift"));
    player.Tap("Velvet Sofa");
    // The new sofa arrives while a preview is open. The list changes under the preview, so it has
    // to close.
    Own(3, velvetSofa);
    player.Settle();
    EXPECT_FALSE(player.Sees("Gift"));
}

TEST_F(GiveTest, APieceIsShownAsItLooksByNow) {
    const DictionaryRef piece = Row(1, lamp, 3);
    // The override sits on the owned instance, not on the lamp's table row. The popup therefore
    // has to look up instance 1 to find the picture.
    piece["style_id_override"] = "floor_lamp2";
    Receive({{"user_equipment_instances", DictionaryRef{{"1", piece}}}});
    Present({"Social/GiftMessagePopup", "modal"},
            GiftMessagePopulator::BuildArgs(Hazel(), RewardType::EQUIPMENT, lamp, 1));
    EXPECT_EQ(SceneManager::FindComponent<GiftMessagePopulator>()->GetData()["gift_img"], "Furniture/FloorLamp2");
}

TEST_F(GiveTest, AGiftOfSeveralItemsIsSentOnceWithItsAmount) {
    Receive(R"({"user_items": {"101": {"counter_unit_id": 101, "count": 3, "last_modified": 1}}})");
    Present({"Social/ChooseGiftDialog", "dialog"}, ChooseGiftPopulator::BuildArgs(Hazel()));
    EXPECT_FALSE(player.Sees("Gift")) << "that dialog gives furniture only";
    Present({"Social/GiftMessagePopup", "modal"}, GiftMessagePopulator::BuildArgs(Hazel(), RewardType::ITEM, 101));
    EXPECT_TRUE(player.Sees("<b>Hazel</b>"));
    // The amount starts at 1, so two taps reach 3, which is all the player owns, and More must
    // then be disabled.
    for (int i = 0; i < 2; ++i)
        player.Tap("More");
    EXPECT_FALSE(player.CanTap("More"));
    player.Type("Message", "Hurry!");
    player.Tap("Send");
    // Send stays disabled while the call is unanswered, which keeps a second tap from sending the
    // gift twice.
    EXPECT_FALSE(player.CanTap("Send"));
    ExpectCall("game/gift/send_gift_request/",
               {{"to_user_id", 7}, {"reward_type", 3}, {"reward_id", 101}, {"amount", 3}, {"message", "Hurry!"}})
        .Refuse("Not today");
    player.WaitFor("Not today");
    player.Tap("Okay");
    // A refusal leaves the popup open with the message and amount intact, so the player can send
    // again without typing.
    EXPECT_TRUE(player.Sees("Hurry!"));
    EXPECT_TRUE(player.Sees("3"));
    player.SaveScreenshot("give_several");
    player.Tap("Send");
    TakeCall("game/gift/send_gift_request/").Answer("{}");
    player.Settle();
    EXPECT_FALSE(player.SeesView("Social/GiftMessagePopup"));
}

} // namespace
} // namespace Pellory
