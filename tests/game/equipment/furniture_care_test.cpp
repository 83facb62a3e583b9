/*
 * Taps through the furniture dialogs as a player would and checks the calls they send. A test
 * gives pieces with Own, opens a dialog through an Open helper or Present, taps a button, and then
 * takes the waiting call to answer or refuse it. The store can change meanwhile through Own, Lose
 * or GrowRich, and an open dialog has to follow. UntakenCalls shows what was sent beyond the calls
 * already taken, which is how a double sending is caught.
 */
#include "game/common/records/reward.h"
#include "game/equipment/ui/furniture_detail_dialog_populator.h"
#include "game/equipment/ui/furniture_recycle_populator.h"
#include "game/equipment/ui/furniture_upgrade_populator.h"
#include "game/inventory/ui/choose_recycle_view_populator.h"
#include "tests/game/equipment/furniture_fixture.h"

namespace Pellory {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using Track = EquipmentProgressionType;

constexpr const char* upgradePath = "game/equipment/land/apply_xp_and_upgrade_progression_level";
constexpr const char* sellPath = "game/equipment/land/sell";
constexpr const char* sellManyPath = "game/equipment/land/sell_many";
const std::string paid = R"({"collected_rewards": [{"reward_type": 2, "reward_id": 1, "amount": 30}]})";

class FurnitureCareTest : public FurnitureTest {
protected:
    void OpenDetail(const UserEquipmentInstance& piece) {
        Present({"Equipment/FurnitureDetailDialog", "dialog"}, FurnitureDetailDialogPopulator::BuildArgs(piece));
    }
    void OpenUpgrade(int id, Track track, const FurnitureUpgradePopulator::UpgradeCallback& onUpgraded = {}) {
        Present({"Equipment/FurnitureUpgradePopup", "dialog"},
                FurnitureUpgradePopulator::BuildArgs(id, track, onUpgraded));
    }
    void OpenRecycle(int id, const FurnitureRecyclePopulator::RecycleCallback& onRecycle = {}) {
        Present({"Equipment/FurnitureRecyclePopup", "dialog"}, FurnitureRecyclePopulator::BuildArgs(id, onRecycle));
    }
    Handle<ViewController> OpenRecycleList() {
        return Present({"Inventory/ChooseRecycleDialog", "dialog"}, ChooseRecycleViewPopulator::BuildArgs("land"));
    }
};

TEST_F(FurnitureCareTest, TheButtonsOfAPieceThatHasGoneSendNothing) {
    GrowRich();
    // Own runs when a screen is opened, not when the array is built, because the round before has
    // removed piece 1.
    const std::pair<std::function<void()>, const char*> screens[] = {
        {[&] { OpenDetail(*Own(1, sofa)); }, "Level Up"},
        {[&] { OpenUpgrade(Own(1, sofa)->instanceId, Track::A); }, "Level Up"},
        {[&] { OpenRecycle(Own(1, sofa)->instanceId); }, "Recycle Furniture"},
    };
    for (const auto& [open, button] : screens) {
        open();
        Lose(1);
        player.Tap(button);
        EXPECT_THAT(UntakenCalls(), IsEmpty());
        EXPECT_EQ(ViewManager::Instance().GetViewCountInLayer("prompt"), 0);
        // Two screens share the button text "Level Up", so the old one has to be gone before the
        // next one opens.
        CloseAllViews();
    }
    Own(1, sofa);
    OpenRecycle(1);
    player.Tap("Recycle Furniture");
    // This time the piece goes after the question has been opened, so confirming has to check
    // again that it's still owned.
    Lose(1);
    player.Tap("Recycle");
    player.Tap("Recycle");
    EXPECT_THAT(UntakenCalls(), IsEmpty());
}

TEST_F(FurnitureCareTest, AnUpgradeIsSentOnceExplainsItsFailureOnceAndTellsOfStatusGained) {
    GrowRich();
    Own(1, sofa);
    std::vector<std::pair<Track, int>> gains;
    OpenUpgrade(1, Track::A, [&](Track track, int status) { gains.emplace_back(track, status); });
    player.Tap("Level Up");
    // The second tap comes while the first call is unanswered and must not send another; the check
    // for untaken calls below would find it.
    player.TapAt("Level Up");
    TakeCall(upgradePath).Refuse("The workshop is closed");
    player.WaitFor("The workshop is closed");
    player.Tap("Okay");
    EXPECT_FALSE(player.Sees("The workshop is closed"));
    player.Tap("Level Up");
    TakeCall(upgradePath)
        .Answer(ToJson(DictionaryRef{{"user_equipment_instances", DictionaryRef{{"1", Row(1, sofa, 2)}}}}));
    player.Settle();
    EXPECT_THAT(UntakenCalls(), IsEmpty());
    // The single entry is from the second attempt: the refused one gained nothing and must not
    // call back.
    EXPECT_THAT(gains, ElementsAre(std::pair(Track::A, 5)));
    EXPECT_TRUE(player.Sees("Level 2"));
}

TEST_F(FurnitureCareTest, TheUpgradeScreenFollowsWhatThePlayerOwnsAndEndsAtTheMaximum) {
    Own(1, sofa, 6);
    OpenUpgrade(1, Track::A);
    EXPECT_TRUE(player.Sees("Highest level reached!"));
    EXPECT_FALSE(player.Sees("Level Cap"));
    CloseAllViews();
    // The same id again replaces the piece, so its level drops from 6 to 2.
    Own(1, sofa, 2);
    OpenUpgrade(1, Track::B);
    EXPECT_TRUE(player.Sees("Level Cap"));
    EXPECT_TRUE(player.Sees("0 / 200"));
    GrowRich();
    player.Settle();
    // The popup was opened with nothing to spend and isn't opened again, so its text has to follow
    // the resources.
    EXPECT_TRUE(player.Sees("1k / 200"));
    player.Tap("Tier Up");
    player.WaitFor("Increase this furniture's Level first!");
    EXPECT_THAT(UntakenCalls(), IsEmpty());
}

TEST_F(FurnitureCareTest, OnlyTheLastPieceForItsSlotIsWarnedAboutWhereverItIs) {
    Own(1, sofa, 1, seat);
    Own(2, sofa);
    std::vector<int64_t> amounts;
    const auto onRecycle = [&](const std::vector<Ref<Reward>>& rewards) { amounts.push_back(rewards.at(0)->amount); };
    // Piece 1 fits the same slot and remains, so selling 2 brings no warning. Afterwards 1 is the
    // last one and is warned about although it's in use.
    OpenRecycle(2, onRecycle);
    player.Tap("Recycle Furniture");
    player.Tap("Recycle");
    TakeCall(sellPath).Answer(paid);
    // The answer brings just the reward; the piece leaves the store through this separate packet.
    Lose(2);
    EXPECT_FALSE(player.SeesView("Equipment/FurnitureRecyclePopup"));

    OpenRecycle(1, onRecycle);
    player.Tap("Recycle Furniture");
    EXPECT_TRUE(player.Sees("Recycle Your Last Piece?"));
    player.Tap("Keep It");
    EXPECT_THAT(UntakenCalls(), IsEmpty());
    EXPECT_THAT(amounts, ElementsAre(30));
}

TEST_F(FurnitureCareTest, ASaleWithoutAnAnswerIsExplained) {
    Own(1, sofa);
    // The second sofa keeps the question about the last piece away, so "Recycle" can be tapped
    // directly.
    Own(2, sofa);
    OpenRecycle(1);
    player.Tap("Recycle Furniture");
    player.Tap("Recycle");
    TakeCall(sellPath).Answer("");
    player.WaitFor("The server's answer could not be read.");
    player.Tap("Okay");
    EXPECT_TRUE(player.CanTap("Recycle Furniture"));
    log.TakeErrors();
}

TEST_F(FurnitureCareTest, APieceIsPutIntoItsTargetAndAwayFromItsDetail) {
    Own(1, sofa, 1, seat);
    Own(2, sofa);
    const ViewLayerPair detail{"Equipment/FurnitureDetailDialog", "dialog"};
    Present({"Equipment/FurnitureInfo", "dialog"}, {2});
    Present(detail, {EntityType::Land, 1, seat, 2});
    EXPECT_TRUE(player.Sees("Living Room"));
    player.Tap("Place");
    const SentCall swap = TakeCall("game/equipment/land/equip_replace");
    EXPECT_EQ(swap.Field("user_equipment_replacee_instance_id"), "1");
    // The answer carries no rows, so piece 1 stays in the seat for the second half of the test.
    swap.Answer();
    player.Settle();
    // Placing closes the info view beneath as well, while putting away, below, closes the detail
    // and leaves one view.
    EXPECT_EQ(ViewManager::Instance().GetViewCountInLayer("dialog"), 0);

    Present({"Equipment/FurnitureInfo", "dialog"}, {1});
    Present(detail, {EntityType::Land, 1, seat, 1});
    EXPECT_FALSE(player.Sees("Place"));
    player.Tap("Put Away");
    TakeCall("game/equipment/land/unequip").Answer();
    player.Settle();
    EXPECT_EQ(ViewManager::Instance().GetViewCountInLayer("dialog"), 1);
}

TEST_F(FurnitureCareTest, TheRecyclingTabOpensWithItsFeature) {
    ReceiveConfig(R"({"unfolding_overrides": {"SELLING_LAND_EQUIPMENT": 0}})");
    OpenDetail(*Own(1, sofa));
    EXPECT_FALSE(player.Sees("Recycle"));
}

TEST_F(FurnitureCareTest, AtMostTwoHundredPiecesAreChosenAndTheSaleTakesThoseStillOwned) {
    const DictionaryRef rows;
    for (int id = 1; id <= 201; ++id)
        rows.Set(ToText(id), Row(id, id == 201 ? lamp : sofa));
    Receive({{"user_equipment_instances", rows}});
    const Handle<ViewController> list = OpenRecycleList();
    const ViewCallback choose = list->GetComponent<ChooseRecycleViewPopulator>()->GetCallback("on_furniture_selected");
    const auto tap = [&](int id) { choose({EquipmentStore::Instance().userEquipmentInstances.At(id)}); };
    for (int id = 1; id <= 201; ++id)
        tap(id);
    player.WaitFor("(200)");
    EXPECT_TRUE(player.Sees("Equipment selection cap reached. Please recycle the selected furniture first before "
                            "selecting more."));
    // Choosing 1 again drops it, which makes room for 201: 200 - 1 + 1 is 200, and losing piece 2
    // leaves 199.
    tap(1);
    tap(201);
    Lose(2);
    EXPECT_TRUE(player.Sees("(199)"));

    player.Tap("Recycle");
    player.Tap("Confirm");
    const SentCall sale = TakeCall(sellManyPath);
    // 199 ids are separated by 198 commas, so the lost piece isn't among them.
    EXPECT_EQ(std::ranges::count(sale.Field("user_equipment_instance_ids").value(), ','), 198);
    sale.Refuse("Nobody is at the dump");
    player.WaitFor("Nobody is at the dump");
    player.Tap("Okay");
    player.Tap("Confirm");
    // Back is pressed while the sale is under way. It must not close the list, whose count is
    // looked for at the end.
    player.PressBack();
    TakeCall(sellManyPath).Answer(paid);
    player.WaitFor("Continue");
    player.Tap("Continue");
    EXPECT_TRUE(player.Sees("(199)")) << "The list has been closed in place of the question";
}

TEST_F(FurnitureCareTest, WhatIsInUseIsChosenOnlyAfterAQuestion) {
    Own(1, sofa, 1, seat);
    OpenRecycleList();
    player.Tap("Recycle");
    // Cancel comes first because a piece chosen with OK stays chosen, and a count of 0 could then
    // no longer be expected.
    for (const auto& [answer, count] : {std::pair("Cancel", "(0)"), {"OK", "(1)"}}) {
        player.Tap("Sagging Sofa");
        player.Tap(answer);
        EXPECT_TRUE(player.Sees(count));
    }
}

} // namespace
} // namespace Pellory
