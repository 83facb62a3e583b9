/*
 * Checks that open screens follow the player's holdings and the price tables. Each test presents a
 * view and then changes the data beneath it through Receive, ReceiveTables or GrowRich. After the
 * player has settled, it reads the prices from the screen or a flag from the widget's data. An
 * amount of 1000 is drawn as "1k", which sets it apart from 0.
 */
#include "game/common/records/reward_type.h"
#include "game/equipment/ui/furniture_detail_dialog_populator.h"
#include "game/equipment/ui/furniture_slot_preview_popup_populator.h"
#include "game/heroes/ui/razeze_main_level_up_populator.h"
#include "tests/game/equipment/furniture_fixture.h"
#include "tests/game/harness/answers.h"
#include "ui/widgets/widget_model.h"

namespace Pellory {
namespace {

class HoldingsTest : public FurnitureTest {
protected:
    /// Returns the prices on the screen that show "1k" as the player's amount, such as "1k / 333".
    std::vector<std::string> Affordable() {
        // The shown texts include those that another view covers, so views from earlier rounds
        // have to be closed before this is called.
        std::vector<std::string> prices = player.ShownTexts();
        std::erase_if(prices, [](const std::string& text) { return !text.starts_with("1k / "); });
        return prices;
    }
};

TEST_F(HoldingsTest, WhatArrivesWhileAPriceIsOnTheScreenCountsTowardsIt) {
    Own(1, sofa);
    Receive(R"({"user_heroes": {"1": {"hero_type": 1, "active": true, "unlocked": true, "hero_tier": 1, "hero_rank": 1,
                                      "level": 5, "health": 20, "post_id": 11}}})");
    const ListRef piece =
        FurnitureDetailDialogPopulator::BuildArgs(*EquipmentStore::Instance().userEquipmentInstances.At(1));
    const std::pair<const char*, ListRef> screens[] = {
        {"Equipment/FurnitureDetailDialog", piece},
        {"Home/RoomUpgradePopup", {1}},
        {"Research/ResearchTierupPopup", {201}},
        {"Heroes/RazezeHealDialog", {1}},
        {"Heroes/HeroTierUp", {1}},
        {"Heroes/RazezeMainLevelUp", RazezeMainLevelUpPopulator::BuildArgs(1, nullptr, 1)},
    };
    for (const auto& [view, args] : screens) {
        // The previous round left 1000 of each resource, so every round goes back to 0 before its
        // view opens. Otherwise the first check could find a "1k" price.
        Receive(R"({"resources": {"1": {"amount": 0}, "2": {"amount": 0}, "3": {"amount": 0}}})");
        Present({view, "dialog"}, args);
        EXPECT_THAT(Affordable(), testing::IsEmpty()) << view;
        Receive(R"({"resources": {"1": {"amount": 1000}, "2": {"amount": 1000}, "3": {"amount": 1000}}})");
        player.Settle();
        EXPECT_THAT(Affordable(), testing::Not(testing::IsEmpty())) << view;
        CloseAllViews();
    }
}

TEST_F(HoldingsTest, APriceIsThatOfTheNewestTablesWhateverPaysIt) {
    Own(1, sofa);
    Present({"Equipment/FurnitureDetailDialog", "dialog"},
            FurnitureDetailDialogPopulator::BuildArgs(*EquipmentStore::Instance().userEquipmentInstances.At(1)));
    struct Case {
        RewardType type;
        int id;
        std::string holdings;
    };
    // Each case pays with another kind of reward, so what the case before has received doesn't
    // count towards its price. The dialog stays open throughout.
    for (const auto& [type, id, holdings] :
         {Case{RewardType::RESOURCE, 1, R"({"resources": {"1": {"amount": 1000}}})"},
          Case{RewardType::ITEM, 102,
               R"({"user_items": {"102": {"counter_unit_id": 102, "count": 1000, "last_modified": 1}}})"},
          Case{RewardType::PREMIUM, 1, ToJson(Answers::Points(1000))}}) {
        SCOPED_TRACE(EnumName(type));
        // Doubled braces give single ones in the JSON, while {0} and {1} take the type and the id.
        // The item case, for example, sets reward_id to 102 at a price of 333.
        ReceiveTables(Format(R"({{"equipment_upgrade_cost_1d_curves": {{"level_common": {{"2": [{{
            "curve_id": "level_common", "progression_level": 2, "reward_type": {0}, "reward_id": {1}, "amount": 333,
            "active": true}}]}}}}}})",
                             static_cast<int>(type), id));
        player.Settle();
        EXPECT_TRUE(player.Sees("0 / 333"));
        Receive(holdings);
        player.Settle();
        EXPECT_TRUE(player.Sees("1k / 333"));
    }
}

TEST_F(HoldingsTest, AButtonOpensOnceItCanBePaid) {
    Own(1, sofa, 1, seat);
    const auto slot = Present({"Equipment/FurnitureSlotPreviewPopup", "dialog"},
                              FurnitureSlotPreviewPopupPopulator::BuildArgs(EntityType::Land, 1, seat, {}))
                          ->GetComponent<WidgetModel>();
    // The popup stays open between the two checks, so the flag must change by itself when the
    // money arrives.
    EXPECT_EQ(slot->Data().Get("is_levelup_ready"), Value(false));
    GrowRich();
    player.Settle();
    EXPECT_EQ(slot->Data().Get("is_levelup_ready"), Value(true));
}

} // namespace
} // namespace Pellory
