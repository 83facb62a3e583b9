/*
 * Asks the questions that the game puts to a piece of equipment: whether it can be upgraded and at
 * what price, what it gives, where it fits and how it sorts. Pieces are built by hand with a
 * level, tier and rarity, while the rules come from the sample tables, which some tests override
 * with a message. Several tests use values outside the tables, where the queries must answer with
 * a neutral result and an error in the log.
 */
#include "game/common/records/reward_description.h"
#include "game/common/rewards/cloneable_reward_extensions.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/equipment/model/equipment_listing_config.h"
#include "game/equipment/model/equipment_service.h"
#include "game/equipment/model/equipment_utils.h"
#include "game/equipment/model/user_equipment_instance_extension.h"
#include "game/equipment/records/equipment_product.h"
#include "game/equipment/records/user_equipment_instance.h"
#include "runtime/sort.h"
#include "tests/game/harness/game_fixture.h"

namespace Pellory {
namespace {

using enum EquipmentProgressionType;
using Extension = UserEquipmentInstanceExtension;
using testing::Each;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

// The progressions a, b and c are the level, tier and rarity. The default piece is active and has
// 1 for all three.
Ref<UserEquipmentInstance> CreatePiece(int level, int tier = 1, int rarity = 1, int equipmentId = 1001) {
    const auto piece = New<UserEquipmentInstance>();
    piece->equipmentId = equipmentId;
    piece->aProgression = level;
    piece->bProgression = tier;
    piece->cProgression = rarity;
    piece->active = true;
    return piece;
}

// Returns an empty text if the upgrade is possible. The preset reason shows up when the query
// refuses without giving one, as it does for an inactive piece.
std::string UpgradeRefusal(const Ref<UserEquipmentInstance>& piece, EquipmentProgressionType track,
                           bool ignoreCost = true) {
    std::string reason = "preset";
    return Extension::CanUpgradeTrackWithReason(*piece, track, reason, ignoreCost) ? "" : reason;
}

using EquipmentQueriesTest = GameTest;

TEST_F(EquipmentQueriesTest, AnUpgradeSaysWhatHoldsItBack) {
    EXPECT_EQ(UpgradeRefusal(CreatePiece(3, 2), A), "");
    EXPECT_EQ(UpgradeRefusal(CreatePiece(3, 2), A, false), "Missing required materials!");
    // With these resources the same piece that was just refused for its cost can be upgraded.
    Receive(R"({"resources": {"1": {"resource_type": 1, "amount": 160},
                               "3": {"resource_type": 3, "amount": 60}}})");
    EXPECT_EQ(UpgradeRefusal(CreatePiece(3, 2), A, false), "");
    // The tracks gate each other: level 3 cannot rise at tier 1, and the tier cannot rise at level
    // 2.
    EXPECT_EQ(UpgradeRefusal(CreatePiece(3), A), "Increase this furniture's Tier first!");
    EXPECT_EQ(UpgradeRefusal(CreatePiece(2), B), "Increase this furniture's Level first!");
    EXPECT_EQ(UpgradeRefusal(CreatePiece(1), C), "This furniture is at max Rarity!");
    const auto inactive = CreatePiece(1);
    inactive->active = false;
    EXPECT_EQ(UpgradeRefusal(inactive, A), "preset");
    // At tier 1 the level can reach 3, although the track itself goes on to 6.
    EXPECT_EQ(Extension::GetMaxUngatedProgression(*CreatePiece(1), A, B), 3);
    EXPECT_EQ(Extension::GetMaxProgression(*CreatePiece(1), A), 6);
    // Step 3 does not say that it is active and so does not count, which lowers the limit from 3
    // to 2.
    ReceiveTables(R"({"equipment_upgrade_tracks": {"level": {"2": {"min_b": 1, "active": true}, "3": {"min_b": 1}}}})");
    EXPECT_EQ(Extension::GetMaxUngatedProgression(*CreatePiece(1), A, B), 2) << "the other steps are switched off";
}

TEST_F(EquipmentQueriesTest, AStepWithoutAPriceIsNotFree) {
    // The price table has nothing for rarity 9. The upgrade is then refused like one that cannot
    // be paid, and the gap is logged.
    EXPECT_EQ(UpgradeRefusal(CreatePiece(1, 1, 9), A, false), "Missing required materials!");
    EXPECT_THAT(log.TakeErrors(), ElementsAre(HasSubstr("cost curve id level_by_rarity progression 9")));
}

TEST_F(EquipmentQueriesTest, PricesGoByRarityAndKeepSixtyFourBits) {
    EXPECT_EQ(Extension::GetUpgradeCost(*CreatePiece(2), A)->at(0)->amount, 120);
    EXPECT_EQ(Extension::GetUpgradeCost(*CreatePiece(2, 1, 2), A)->at(0)->amount, 240);
    // Level 6 is the last one, so there is no next step and hence no price.
    EXPECT_FALSE(Extension::GetUpgradeCost(*CreatePiece(6, 2), A));
    EXPECT_EQ(Extension::GetSellRewardDescriptions(*CreatePiece(6, 2, 2)).at(1)->rewardAssetId, 701);

    ReceiveTables(
        R"({"equipment_sell_value_1d_curves": {"common": {"1": [{"reward_type": 2, "amount": 4294967301}]}}})");
    // The amount is 2 to the power of 32 plus 5. Cut to 32 bits it would come out as 5.
    EXPECT_EQ(Extension::GetSellRewardDescriptions(*CreatePiece(1)).at(0)->maxCount, 4294967301);
}

TEST_F(EquipmentQueriesTest, ExperienceCountsFromTheStartOfTheLevel) {
    const auto piece = CreatePiece(2);
    // Experience is a running total. Level 2 starts at 100 and level 3 at 300, so a total of 150
    // is 50 into a span of 200, with 150 still to go.
    piece->aXP = 150;
    EXPECT_EQ(Extension::GetXpTowardsNextLevel(*piece), 50);
    EXPECT_EQ(Extension::GetRequiredXpProgress(*piece), 200);
    EXPECT_EQ(Extension::GetNextLevelNeededXp(*piece), 150);
    // The copy is one level higher and gets the total at which that level starts.
    EXPECT_EQ(Extension::CopyWithOffset(*piece, A, 1)->aXP, 300);
    piece->aXP = 999;
    // Surplus experience gives 0 and not a negative number. At the last level there is no answer
    // at all, which differs from 0.
    EXPECT_EQ(Extension::GetNextLevelNeededXp(*piece), 0);
    EXPECT_FALSE(Extension::GetNextLevelNeededXp(*CreatePiece(6)));
}

TEST_F(EquipmentQueriesTest, AttributesAreScaledByRarityAndCanBePreviewed) {
    EXPECT_EQ(EquipmentService::StatusChangeBetweenEquipment(CreatePiece(1), CreatePiece(3, 1, 2, 1002)), 25);
    // No second piece counts as a status of 0, so the change is the loss of the 10 that the first
    // one gives.
    EXPECT_EQ(EquipmentService::StatusChangeBetweenEquipment(CreatePiece(2), nullptr), -10);

    const auto wits = New<UserEquipmentAttributeUnlock>();
    wits->poolItemId = 2;
    // The extra status and the unlocked pool item are passed in and not stored in the piece, so a
    // result can be shown before it is real.
    EXPECT_EQ(Extension::GetCombinedEquipmentAttributes(*CreatePiece(2, 1, 2, 2002), {{"status", 1}}, {{1, wits}}),
              (AttributeValues{{"status", 21}, {"wits_addition", 3}}));
    EXPECT_TRUE(Extension::GetCombinedEquipmentAttributes(*CreatePiece(9)).IsEmpty());
    EXPECT_THAT(log.TakeErrors(), ElementsAre(HasSubstr("Missing EquipmentAttribute1DCurveItem 9")));
}

TEST_F(EquipmentQueriesTest, TracksMayBeginAtZero) {
    // Zero is a valid level and rarity here and must not be taken for a missing value. A scale of
    // 10000 leaves the 3 unchanged.
    ReceiveTables(R"({
        "equipment_attribute_1d_curves": {"status": {"0": {"value": 3, "active": true}}},
        "equipment_attribute_2d_curves": {"status_by_rarity": {"0": {"attribute_1d_curve_id": "status", "scale": 10000, "active": true}}}})");
    EXPECT_EQ(Extension::GetCombinedEquipmentAttributes(*CreatePiece(0, 0, 0)), (AttributeValues{{"status", 3}}));
}

TEST_F(EquipmentQueriesTest, APieceWithoutARecordNeverFails) {
    // No table has equipment 99, as can happen when a piece is newer than the tables.
    const auto piece = CreatePiece(1, 1, 1, 99);
    EXPECT_EQ(Extension::GetName(*piece), "Missing name 99");
    EXPECT_EQ(Extension::GetAssetName(*piece), Extension::DEFAULT_EQUIPMENT_ASSET);
    EXPECT_FALSE(Extension::CanUpgrade(*piece) || Extension::GetUpgradeCost(*piece, A) ||
                 Extension::GetNextLevelNeededXp(*piece));
    EXPECT_THAT(Extension::GetSellRewardDescriptions(*piece), IsEmpty());
    EXPECT_TRUE(Extension::GetUserEquipmentAttributes(*piece).IsEmpty());
    // A positive result sorts the unknown piece after a known one.
    EXPECT_GT(Extension::CompareEquipment(*piece, *CreatePiece(1)), 0);
    EXPECT_THAT(log.TakeErrors(), Each(HasSubstr("Missing ")));
}

TEST_F(EquipmentQueriesTest, RarerPiecesAskForHigherRooms) {
    // The room has level 1, which is enough for rarity 1 in its own slot but not for rarity 2. The
    // stove is refused because its slot belongs to land 2.
    Receive(R"({"user_lands": {"1": {"land_id": 1, "state": 600, "building_id": 1, "building_level": 1}}})");
    const auto isEligible = [](int rarity, const char* slotId) {
        return Extension::IsEligibleToEquip(*CreatePiece(1, 1, rarity), EntityType::Land, 1, slotId);
    };
    EXPECT_TRUE(isEligible(1, "living_room_seat"));
    EXPECT_FALSE(isEligible(2, "living_room_seat"));
    EXPECT_FALSE(isEligible(1, "kitchen_stove"));
    // The largest number means that no level of the room is enough.
    EXPECT_EQ(Extension::GetMinEquippingEntityLevel(*CreatePiece(1, 1, 4), EntityType::Land, 1, "living_room_seat"),
              INT32_MAX);
    EXPECT_EQ(EquipmentUtils::GetLandIdFromEquipmentSlotItem("kitchen_stove"), 2);
    EXPECT_EQ(EquipmentUtils::GetEntityName(EntityType::Land, 1), "Living Room");
}

TEST_F(EquipmentQueriesTest, WornPiecesSortFirstAndThenTheRarest) {
    const auto worn = CreatePiece(1);
    worn->attachedEntityType = EntityType::Land;
    worn->attachedEntityId = 1;
    worn->attachedSlotId = "living_room_seat";
    // The worn piece leads despite its rarity of 1. After that a higher rarity comes first, then a
    // higher tier even at a lower level, and finally the smaller equipment id.
    const std::vector sorted{worn, CreatePiece(1, 1, 4), CreatePiece(1, 5, 3), CreatePiece(6, 1, 3),
                             CreatePiece(6, 1, 3, 1002)};
    // Starts from the reverse order, so that the sort has to move the pieces.
    std::vector pieces(sorted.rbegin(), sorted.rend());
    Sort(pieces, [](const auto& a, const auto& b) { return Extension::CompareEquipment(*a, *b); });
    EXPECT_EQ(pieces, sorted);
}

TEST_F(EquipmentQueriesTest, AProductIsLiveBetweenItsDates) {
    const auto isLive = [](std::optional<int> start, std::optional<int> end) {
        EquipmentProduct product;
        product.startDate = start;
        product.endDate = end;
        return EquipmentProductExtension::IsLive(product);
    };
    // A missing date sets no limit on its side, and the start itself already counts as live.
    EXPECT_TRUE(isLive({}, {}) && isLive(Now(), Now() + 1));
    EXPECT_FALSE(isLive(Now() + 1, {}) || isLive({}, Now() - 1));
}

TEST_F(EquipmentQueriesTest, ARewardShowsThePieceAndItsRarity) {
    Reward reward(RewardType::EQUIPMENT, 1001, 1);
    EXPECT_EQ(ICloneableRewardInfoExtensions::GetDetail(reward)->assetName, "Furniture/SaggingSofa");
    EXPECT_FALSE(ICloneableRewardInfoExtensions::GetRarity(reward));
    reward.properties = DictionaryRef{{"c_progression", 2}};
    // The rarity shown is one above the c_progression, 3 for a 2. Without the property there is
    // none.
    EXPECT_EQ(ICloneableRewardInfoExtensions::GetRarity(reward), 3);
    // A reward for equipment that the tables do not know is left out of the display.
    EXPECT_FALSE(ICloneableRewardInfoExtensions::ShouldDisplay(Reward(RewardType::EQUIPMENT, 99, 1)));
}

TEST_F(EquipmentQueriesTest, TheShippedListingHoldsEverySlot) {
    const EquipmentListingConfig& listing = EquipmentListingConfig::Instance();
    for (const auto& [groupId, slots] : TechTreeStore::Tables().equipmentSlotGroups) {
        for (const auto& [slotId, slot] : slots)
            EXPECT_EQ(listing.GetSlotDisplayName(groupId, slotId), slot->style->slotDisplayName);
    }
    // A slot that the listing does not know is shown by its id.
    EXPECT_EQ(listing.GetSlotDisplayName("attic", "trunk"), "trunk");
}

} // namespace
} // namespace Pellory
