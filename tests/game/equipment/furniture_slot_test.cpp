/*
 * Drives the popups of a furniture slot as a player would, with tables and server answers that the
 * tests supply. A test opens the list or the preview of a slot, taps its way to a choice and
 * answers the calls that this sends. It then checks what the view shows, which changes the popup
 * reported and which piece the room previews. Calls are answered by hand, so a test decides what
 * happens while an answer is still pending.
 */
#include "game/common/records/reward.h"
#include "game/core/stores/observer_store.h"
#include "game/equipment/model/equipment_preview_datum.h"
#include "game/equipment/ui/furniture_slot_inventory_popup_populator.h"
#include "game/equipment/ui/furniture_slot_preview_popup_populator.h"
#include "game/equipment/ui/ui_equipment_service.h"
#include "tests/game/equipment/furniture_fixture.h"
#include "ui/widgets/abstract_widget_populator.h"

namespace Pellory {
namespace {

using enum EntityType;
using testing::ElementsAre;
using testing::IsEmpty;

constexpr const char* list = "Equipment/FurnitureSlotInventoryPopup";
constexpr const char* preview = "Equipment/FurnitureSlotPreviewPopup";

/// The living room's slot `seat` holds a sofa of level 1. The player owns another sofa, of level 2.
class FurnitureSlotTest : public FurnitureTest {
protected:
    void SetUp() override {
        FurnitureTest::SetUp();
        GrowRich();
        Own(1, sofa, 1, seat);
        Own(2, sofa, 2);
    }

    // The callback writes to this fixture, so it must not run after the test has ended. `from` may
    // be null, for a slot that was empty, and is then recorded as 0. `to` is used without a check
    // and must be set.
    FurnitureChangeCallback RecordChange() {
        return [this](const auto& from, const auto& to) {
            changes.push_back(Format("{0} to {1}", from ? from->instanceId : 0, to->instanceId));
        };
    }

    void OpenList(EntityType wearer = Land, const std::string& slotId = seat) {
        // Both callback arguments record into the same `changes`, so a change that was reported
        // through both would appear twice.
        Present({list, "dialog"},
                FurnitureSlotInventoryPopupPopulator::BuildArgs(wearer, 1, slotId, RecordChange(), RecordChange()));
    }

    /// Returns the id of the piece that the room shows as a preview, or 0 if there is none.
    static int64_t PreviewedPieceId() {
        // The key belongs to land 1, the same wearer that `OpenList` uses by default. A preview
        // for another land would go unnoticed here.
        const std::string key = UIEquipmentService::GetLocalEquipmentInstancePreviewKey(Land, 1);
        const auto candidate = ObserverStore::Instance()
                                   .Observe(key, [](const Value&, const Value&) {})
                                   .AsOrDefault<Ref<EquipmentPreviewDatum>>();
        return candidate ? candidate->instance->instanceId : 0;
    }

    static std::string PieceUpdate(int id, int equipmentId, const DictionaryRef& place = {}) {
        const DictionaryRef row = Row(id, equipmentId);
        // Each key of `place` gets a prefix, so "slot_id" is sent as "attached_slot_id". Without a
        // place nothing is added, which is how the tests answer a call that takes a piece out of
        // its slot.
        for (const auto& [key, value] : place)
            row["attached_" + key] = value;
        return ToJson(DictionaryRef{{"user_equipment_instances", DictionaryRef{{ToText(id), row}}}});
    }

    /// The furniture changes that `RecordChange` has recorded, each as "<old id> to <new id>".
    std::vector<std::string> changes;
};

TEST_F(FurnitureSlotTest, OnlyWhatWouldChangeTheSlotIsTriedOutUntilItsBubbleCloses) {
    // This product row names equipment 99 and arrives before the list opens, so the list has to
    // cope with it while it is being filled.
    ReceiveTables(
        R"({"equipment_products": {"99": {"unknown": {"equipment_id": 99, "product_id": "unknown", "active": true}}}})");
    OpenList();
    player.TapInCell("Lv 1", "Sagging Sofa");
    player.WaitFor("Put Away");
    // Piece 1 is in the slot already, so choosing it would change nothing and no preview starts.
    EXPECT_EQ(PreviewedPieceId(), 0);
    player.TapInCell("Lv 2", "Sagging Sofa");
    player.WaitFor("Swap");
    EXPECT_EQ(PreviewedPieceId(), 2);

    // A new piece refills the list. That closes the open bubble, and the preview has to go with
    // it.
    Own(3, lamp);
    player.Settle();
    EXPECT_FALSE(player.Sees("Swap")) << "the list has been filled anew";
    EXPECT_EQ(PreviewedPieceId(), 0);

    player.Tap("Store");
    player.Tap("Sagging Sofa");
    player.WaitFor("Buy");
    // A product has no instance yet, so its preview carries the negated equipment id. For the sofa
    // that is -1001, which cannot be mistaken for an owned piece.
    EXPECT_EQ(PreviewedPieceId(), -sofa);
    player.Tap("Inventory");
    EXPECT_EQ(PreviewedPieceId(), 0);
    player.TapInCell("Lv 2", "Sagging Sofa");
    player.PressBack();
    EXPECT_EQ(PreviewedPieceId(), 0);
    OpenList();
    // There is no settling between the dismissal and the tap, so the tap reaches a list that is on
    // its way out. It must not start a preview that nothing would end.
    ViewManager::Instance().DismissAllViewsInLayer("dialog");
    player.TapAt("Sagging Sofa");
    EXPECT_EQ(PreviewedPieceId(), 0) << "the list was leaving already";
}

TEST_F(FurnitureSlotTest, WhatIsForSaleCostsWhatTheNewestTablesSay) {
    OpenList();
    player.Tap("Store");
    player.Tap("Sagging Sofa");
    player.WaitFor("Buy");
    // Works on a copy, so the product in the current tables keeps its price until the new tables
    // arrive.
    const auto dearer = New<EquipmentProduct>(*Product(sofa));
    dearer->costs = {New<Reward>(RewardType::RESOURCE, 1, 777)};
    // `Format` turns doubled braces into single ones. Only {0} is replaced, by the JSON of the
    // dearer product.
    ReceiveTables(Format(R"({{"equipment_products": {{"1001": {{"standard": {0}}}}}}})", ToJson(*dearer)));
    player.Settle();
    EXPECT_FALSE(player.Sees("Buy")) << "at the price of before";
    EXPECT_TRUE(player.Sees("777"));
}

TEST_F(FurnitureSlotTest, APieceWhoseKindIsWithdrawnCanBePutAway) {
    // A null row removes the entry, so piece 1 is left without a definition while it still stands
    // in the slot.
    ReceiveTables(R"({"equipment": {"1001": null}})");
    Present({preview, "dialog"}, FurnitureSlotPreviewPopupPopulator::BuildArgs(Land, 1, seat, {}));
    player.Tap("Put Away");
    ExpectCall("game/equipment/land/unequip", {{"user_equipment_instance_id", 1}}).Answer(PieceUpdate(1, sofa));
    player.Settle();
    EXPECT_FALSE(player.Sees("Put Away"));
    // Takes the logged errors without checking them, since this test is about the button and the
    // call.
    log.TakeErrors();
}

TEST_F(FurnitureSlotTest, APieceIsTakenFromItsWearerAndPlacedThoughTheBubbleHasClosed) {
    for (const int hero : {1, 2})
        Receive(Format(R"({{"user_heroes": {{"{0}": {{"hero_type": {0}, "active": true, "hero_tier": 1, "hero_rank": 1,
                                                      "level": 1}}}}}})",
                       hero));
    // Hero 2 wears the bed, while `OpenList` opens the list for hero 1. Placing it therefore takes
    // two calls, first `unequip` and then `equip`.
    Receive(PieceUpdate(5, bed, {{"entity_type", Hero}, {"entity_id", 2}, {"slot_id", "furniture_west"}}));
    OpenList(Hero, "furniture_west");
    player.Tap("Single Bed");
    player.Tap("Place");
    player.Tap("Move It");
    TakeCall("game/equipment/hero/unequip").Answer(PieceUpdate(5, bed));
    player.Settle();
    // The answer to `unequip` closes the bubble. The `equip` call expected next shows that the
    // second half does not depend on the bubble.
    EXPECT_FALSE(player.Sees("Details"));
    ExpectCall("game/equipment/hero/equip",
               {{"user_equipment_instance_id", 5}, {"hero_type", 1}, {"slot_id", "furniture_west"}})
        .Answer(PieceUpdate(5, bed, {{"entity_type", Hero}, {"entity_id", 1}, {"slot_id", "furniture_west"}}));
    player.Settle();
    EXPECT_THAT(changes, IsEmpty()) << "its status has counted already";
    EXPECT_FALSE(player.SeesView(list));
}

TEST_F(FurnitureSlotTest, WhatIsBoughtStaysWhenItsPlaceIsRefused) {
    OpenList();
    player.Tap("Store");
    player.Tap("Sagging Sofa");
    player.Tap("Buy");
    TakeCall("game/equipment/land/buy").Answer(PieceUpdate(7, sofa));
    // The purchase succeeds and only the placement fails. Piece 7 is owned from now on, yet the
    // slot still holds piece 1.
    TakeCall("game/equipment/land/equip_replace").Refuse("That has been moved");
    player.WaitFor("That has been moved");
    player.Tap("Okay");
    EXPECT_TRUE(player.CanTap("Buy"));
    EXPECT_THAT(changes, IsEmpty());

    player.Tap("Buy");
    TakeCall("game/equipment/land/buy").Answer(PieceUpdate(8, sofa));
    // The replacee is still piece 1, because the first attempt never reached the slot. The
    // replacer is the piece just bought, 8, and not the 7 left over from before.
    ExpectCall("game/equipment/land/equip_replace", {{"user_equipment_replacee_instance_id", 1},
                                                     {"user_equipment_replacer_instance_id", 8},
                                                     {"land_id", 1},
                                                     {"slot_id", seat}})
        .Answer();
    player.Settle();
    EXPECT_THAT(changes, ElementsAre("1 to 8"));
    EXPECT_FALSE(player.SeesView(list));
}

TEST_F(FurnitureSlotTest, ALateAnswerLeavesOpenWhatThePlayerWentOnTo) {
    OpenList();
    player.TapInCell("Lv 2", "Sagging Sofa");
    player.Tap("Swap");
    // The player leaves while the call is unanswered and opens another view in the same layer. The
    // answer must still report the change, but must not close that view.
    player.PressBack();
    Present({"Equipment/FurnitureInfo", "dialog"}, {1});
    TakeCall("game/equipment/land/equip_replace").Answer();
    player.Settle();
    EXPECT_THAT(changes, ElementsAre("1 to 2"));
    EXPECT_TRUE(player.SeesView("Equipment/FurnitureInfo"));
}

TEST_F(FurnitureSlotTest, ASearchCanBeClearedAfterAllThatItFoundHasGone) {
    Own(3, velvetSofa);
    OpenList();
    player.Tap("Search");
    player.Type("Search Text", "velvet");
    player.Tap("Confirm");
    // Piece 3 was the only match for "velvet". Switching to the store and back fills the list
    // again with the search still set, and the button to clear it has to remain.
    Lose(3);
    player.Tap("Store");
    player.Tap("Inventory");
    player.Tap("Clear Search");
    EXPECT_TRUE(player.Sees("Sagging Sofa"));
}

TEST_F(FurnitureSlotTest, ThePopupFollowsItsSlotAndShowsANeighboursReadOnly) {
    const ViewLayerPair view{preview, "dialog"};
    Present(view, FurnitureSlotPreviewPopupPopulator::BuildArgs(Land, 1, seat, {}));
    EXPECT_TRUE(player.Sees("Lv 1"));
    // Receiving id 1 again updates the piece, here to level 3. The same call without a slot,
    // below, takes it out, and the popup turns to the empty slot while open.
    Own(1, sofa, 3, seat);
    player.WaitFor("Lv 3");
    Own(1, sofa, 3);
    player.WaitFor("Empty Slot");
    EXPECT_FALSE(player.Sees("Put Away"));
    EXPECT_TRUE(player.CanTap("Choose Furniture"));
    player.PressBack();

    // The neighbour's piece is handed over in the arguments and is never put among the player's
    // own pieces.
    const auto theirs = New<UserEquipmentInstance>();
    theirs->equipmentId = velvetSofa;
    theirs->isOnlyLookKnown = true;
    Present(view, FurnitureSlotPreviewPopupPopulator::BuildArgs(
                      Land, 1, seat, {.showsOtherPlayersHome = true, .otherPlayersPiece = theirs}));
    EXPECT_FALSE(player.Sees("Swap"));
    player.Tap("Info");
    player.WaitFor("The pride of any room.");
    player.PressBack();
    player.PressBack();
    // Without a piece in the arguments the slot counts as empty, even though this is the same land
    // and slot id as the player's own.
    Present(view, FurnitureSlotPreviewPopupPopulator::BuildArgs(Land, 1, seat, {.showsOtherPlayersHome = true}));
    EXPECT_TRUE(player.Sees("Empty Slot"));
    EXPECT_FALSE(player.Sees("Choose Furniture"));
}

} // namespace
} // namespace Pellory
