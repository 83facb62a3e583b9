/*
 * Checks the data behind the furniture screens and the calls that they send. The first tests hand
 * records to the widget data factories and read the resulting dictionaries. Later ones call the
 * equipment service and answer its requests, feed changed tables to the stores and badges, or tap
 * through the inventory dialog. They share the fixture's tables and stores, so what a test owns or
 * receives early on shapes what its later steps see.
 */
#include "game/core/tables/tech_tree_store.h"
#include "game/equipment/model/equipment_preview_datum.h"
#include "game/equipment/model/equipment_service.h"
#include "game/equipment/records/equipment.h"
#include "game/equipment/records/equipment_attribute_unlock.h"
#include "game/equipment/ui/equipment_badges.h"
#include "game/equipment/ui/furniture_widget_data_factory.h"
#include "game/equipment/ui/ui_equipment_service.h"
#include "game/home/scene/furniture_slot_settings.h"
#include "game/home/ui/furniture_slot_widget_data_factory.h"
#include "game/inventory/ui/choose_recycle_view_populator.h"
#include "tests/game/equipment/furniture_fixture.h"
#include "tests/game/harness/answers.h"

namespace Pellory {
namespace {

using Factory = FurnitureWidgetDataFactory;
using enum EntityType;
using enum EquipmentProgressionType;
using testing::Each;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

using FurnitureUI = FurnitureTest;

TEST_F(FurnitureUI, CellsTellWhereAPieceIsAndWhetherAProductCanBeHad) {
    const auto piece = Own(1, sofa, 1, seat);
    // The piece stands in the first slot only. Seen from the lamp's slot, the same piece counts as
    // equipped elsewhere.
    for (const auto& [slot, isHere] : {std::pair{seat, true}, {"living_room_lamp", false}}) {
        const DictionaryRef cell;
        Factory::PopulateEquipmentInstanceForSlot(cell, *piece, Land, 1, slot);
        EXPECT_EQ(cell["furniture_item_equipped_value"], isHere);
        EXPECT_EQ(cell["furniture_item_equipped_other_value"], !isHere);
    }

    const auto eligibleAndBuyable = [](int id) {
        const DictionaryRef cell;
        Factory::PopulateEquipmentProductForSlot(cell, Product(id), Land, 1, seat);
        return std::pair(cell["is_eligible"].As<bool>(), cell["can_buy"].As<bool>());
    };
    // Eligibility does not depend on what the player can pay. Before `GrowRich` the sofa is
    // eligible but cannot be bought.
    EXPECT_EQ(eligibleAndBuyable(sofa), std::pair(true, false));
    GrowRich();
    EXPECT_EQ(eligibleAndBuyable(sofa), std::pair(true, true));
    EXPECT_EQ(eligibleAndBuyable(velvetSofa), std::pair(false, false)) << "its prerequisites are unmet";
    // The override closes the feature as a whole, so even the sofa that could be bought a moment
    // ago is now neither eligible nor buyable.
    ReceiveConfig(R"({"unfolding_overrides": {"BUYING_LAND_EQUIPMENT": 0}})");
    EXPECT_EQ(eligibleAndBuyable(sofa), std::pair(false, false));
}

TEST_F(FurnitureUI, ATierPreviewLeadsWithTheLevelCapAndStopsAtTheMaximum) {
    const auto piece = Own(1, sofa, 2);
    const DictionaryRef levelUp;
    // The piece has level 2, so the next step on track A is 3. No earlier piece is given, and
    // there are no requirements on this track.
    Factory::PopulateUpgradePreview(levelUp, nullptr, piece, A);
    EXPECT_EQ(levelUp["next_progression"], "3");
    EXPECT_EQ(levelUp["requirements"], ListRef());

    const DictionaryRef data;
    Factory::PopulateUpgradePreview(data, nullptr, piece, B);
    const ListRef attributes = data["attributes"].AsList();
    // Track B lists the same number of attributes as track A plus one, the level cap, which has to
    // come first.
    EXPECT_EQ(attributes.Count(), levelUp["attributes"].AsList().Count() + 1);
    EXPECT_THAT(attributes[0].AsDictionary().Entries().Values(), testing::Contains("Equipment Level Cap"));
    // The step on track B asks for level 3 and the piece has level 2, so the requirement is listed
    // but not met.
    const Value requirement = data["requirements"].AsList()[0];
    EXPECT_EQ(requirement.Get("require_level_text"), 3);
    EXPECT_EQ(requirement.Get("is_enough"), false);

    // Passes the piece before and after a step on track B. The step reaches the maximum, so there
    // is no next one to show.
    Factory::PopulateUpgradePreview(data, piece, UserEquipmentInstanceExtension::CopyWithOffset(*piece, B, 1), B);
    EXPECT_EQ(data["next_progression"], "");
    EXPECT_EQ(data["enable_requirements"], false);
    // Compares identity, not content: at the maximum the attributes from the call before are left
    // in place.
    EXPECT_TRUE(data["attributes"].AsList().IsSameAs(attributes));
}

TEST_F(FurnitureUI, TheListingHasATabForEachFurnishedRoomInItsOwnOrder) {
    Own(1, stove);
    Own(2, lamp);
    Own(3, sofa, 3);
    Own(4, sofa, 1, seat);
    Own(5, bed);
    // The bed is furniture for a hero, so it adds no tab here. The stove was received first, yet
    // the kitchen comes after the living room.
    const ListRef tabs = Factory::PopulateSectionedUserEquipmentSlotGroups(EquipmentTypes::LAND);
    ASSERT_EQ(tabs.Count(), 2);
    EXPECT_EQ(tabs[1].Get("tab_title"), "Kitchen");
    const Value page = tabs[0].Get("tab_page_content");
    // Only slots for which the player owns something are offered, so the living room's slot for a
    // picture is absent.
    EXPECT_EQ(page.Get("dropdown_options"), (ListRef{"All", seat, "living_room_lamp"}));
    std::vector<int> ids;
    for (const Value& cell : page.Get("option_data_dict").Get("All").AsList())
        ids.push_back(cell.Get("furniture_item_preview_params").AsList()[0].As<int>());
    // Piece 4 leads because it is placed, although piece 3 has the higher level. The lamp follows
    // because its slot comes after the seat.
    EXPECT_THAT(ids, ElementsAre(4, 3, 2));
}

TEST_F(FurnitureUI, SlotsShowTheirPieceOrWhatStandsInForIt) {
    const auto piece = Own(1, sofa, 2, seat);
    Own(2, sofa, 2);
    Own(3, lamp);
    Dictionary<std::string, FurnitureSlotConfig> configs;
    // Each slot has a model for when nothing better is known and one for when it is locked. The
    // attic is configured too, but no slot of the living room's group describes it.
    for (const char* id : {"living_room_seat", "living_room_lamp", "attic"})
        configs[id] = {id, "Fallback", "Locked"};
    const DictionaryRef slots;
    // Both calls write into the same `slots`, so the checks further down see the state after the
    // second one.
    const auto models = [&](bool locked, const Ref<EquipmentPreviewDatum>& preview) {
        FurnitureSlotWidgetDataFactory::PopulateFurnitureSlots(
            Land, 1, {{seat, piece}}, TechTreeStore::Tables().equipmentSlotGroups["living_room"], configs, slots,
            locked, preview);
        std::vector<std::string> addresses;
        for (const auto& [id, slot] : slots)
            addresses.push_back(slot.Get("slot_prefab").AsText());
        return addresses;
    };

    // The lock outranks everything else, even the piece that stands on the seat.
    EXPECT_THAT(models(true, nullptr), ElementsAre("Locked", "Locked", "Locked"));
    // The previewed product concerns only the seat. The lamp's slot is known but empty, and the
    // attic falls back to its configured model.
    EXPECT_THAT(models(false, New<EquipmentPreviewDatum>(seat, Product(velvetSofa))),
                ElementsAre(testing::EndsWith("SaggingSofa"), testing::EndsWith("Slots/Empty"), "Fallback"));
    EXPECT_EQ(slots[seat].Get("is_product"), true);
    EXPECT_EQ(slots[seat].Get("navigation_link_params").Get("level"), ListRef{"2"});
    EXPECT_EQ(slots["living_room_lamp"].Get("is_product"), false);
    // Lamp 3 is owned and not placed, which is what makes this slot fillable.
    EXPECT_EQ(slots["living_room_lamp"].Get("can_fill_slot"), true);
    EXPECT_FALSE(slots["attic"].AsDictionary().Contains("slot_enabled"));
}

TEST_F(FurnitureUI, CallsGoByTheTypeOfPieceAndARefusalIsShown) {
    Own(1, bed);
    int successes = 0;
    int failures = 0;
    const auto equip = [&](const std::string& type) {
        UIEquipmentService::EquipChecked(
            type, 1, 2, "furniture_west", [&] { ++successes; }, [&](const Value&, const std::string&) { ++failures; });
    };
    // An unknown type is logged and sends no call. Neither callback runs, so the counts at the end
    // come from the hero and the land alone.
    equip("pet");
    EXPECT_THAT(log.TakeErrors(), ElementsAre(testing::HasSubstr("Unsupported equipment type pet")));
    equip("hero");
    TakeCall("game/equipment/hero/equip").Answer();
    equip("land");
    TakeCall("game/equipment/land/equip").Refuse("No such slot");
    player.WaitFor("No such slot");
    EXPECT_EQ(std::pair(successes, failures), std::pair(1, 1));
}

TEST_F(FurnitureUI, NothingIsSpentBeforeItsChecksPass) {
    const auto piece = Own(1, sofa);
    std::vector<int64_t> bought;
    // `got` is the piece that the service picks from the answer, so `bought` records its choice
    // and not all that was received.
    const auto buy = [&](int id) {
        UIEquipmentService::Buy("land", *Product(id),
                                [&](const Ref<UserEquipmentInstance>& got) { bought.push_back(got->instanceId); });
    };
    const auto upgrade = [&](EquipmentProgressionType track) {
        UIEquipmentService::ApplyXpAndUpgradeProgressionLevel(*piece, track, 0, 0, 0, 2);
    };
    // Both attempts fail for lack of resources. Settling before `GrowRich` keeps them from being
    // judged by the later wealth.
    buy(sofa);
    upgrade(A);
    player.Settle();
    GrowRich();
    // With enough resources, other checks remain: the velvet sofa has unmet prerequisites, and
    // track B asks for a higher level. The empty list of calls covers all four attempts.
    buy(velvetSofa);
    upgrade(B);
    EXPECT_THAT(UntakenCalls(), IsEmpty());

    upgrade(A);
    EXPECT_EQ(TakeCall("game/equipment/land/apply_xp_and_upgrade_progression_level").Field("progression_type"), "A");
    buy(sofa);
    // The answer brings a lamp and two sofas. The callback gets piece 9 alone: the lamp is of
    // another kind, and sofa 8 stays out and keeps its mark as unviewed.
    const DictionaryRef rows{{"7", Row(7, lamp)}, {"9", Row(9, sofa)}, {"8", Row(8, sofa)}};
    TakeCall("game/equipment/land/buy").Answer(ToJson(DictionaryRef{{"user_equipment_instances", rows}}));
    EXPECT_THAT(bought, ElementsAre(9));
    EXPECT_FALSE(EquipmentStore::Instance().IsUnviewedEquipmentInstance(9));
    EXPECT_TRUE(EquipmentStore::Instance().IsUnviewedEquipmentInstance(8));

    // Copies the record by value, so the product in the tables keeps its id. The call is still
    // sent for the unknown equipment, and the error names 99.
    EquipmentProduct unknown = *Product(sofa);
    unknown.equipmentId = 99;
    UIEquipmentService::Buy("land", unknown, {});
    TakeCall("game/equipment/land/buy");
    EXPECT_THAT(log.TakeErrors(), ElementsAre(testing::HasSubstr("99")));
}

TEST_F(FurnitureUI, AnUnlockObserverHearsUntilItsKeyUnfolds) {
    std::vector<bool> heard;
    // Reports the building at a given level and then runs two frames, so that observers have had
    // their turn before the next report.
    const auto reachLevel = [&](int level) {
        Receive(Format(
            R"({{"user_lands": {{"1": {{"land_id": 1, "state": {0}, "building_id": 1, "building_level": {1}}}}}}})",
            600 + level, level));
        RunFrames(2);
    };
    Receive(Answers::Requirement(912));
    UIEquipmentService::RegisterUnlockStepObserver("RESEARCH", [&](bool isUnfolded) { heard.push_back(isUnfolded); });
    reachLevel(2);
    // The level falls again after the key has unfolded. A lasting observer could have heard of
    // this, but the list ends with the first true.
    reachLevel(1);
    EXPECT_THAT(heard, ElementsAre(false, true));
}

TEST_F(FurnitureUI, WhatHasBeenWithdrawnCountsForNothingAndIsListedToBeRecycled) {
    constexpr int fourPoster = 2002;
    Own(1, bed);
    Own(2, fourPoster);
    Own(3, sofa);
    Own(4, lamp);
    // Changes a copy, since the found record belongs to the tables in use. The new tables then
    // replace the row of 2002 with it.
    const auto withdrawn = New<Equipment>(*PelloryEquipmentExtension::Find(fourPoster));
    withdrawn->active = false;
    // The same update removes two slots from the living room. The lamp therefore loses its slot
    // while its own definition stays active.
    ReceiveTables(Format(R"({{"equipment": {{"2002": {0}}}, "equipment_slot_groups": {{
        "living_room": {{"living_room_picture": null, "living_room_lamp": null}}}}}})",
                         ToJson(*withdrawn)));
    const auto piecesIn = [](const EquipmentUtils::PiecesBySlot& listed) {
        std::vector<int64_t> ids;
        for (const auto& [slot, pieces] : listed)
            std::ranges::transform(pieces, std::back_inserter(ids),
                                   [](const auto& piece) { return piece->instanceId; });
        return ids;
    };
    // Lamp 4 is missing because its slot is gone, which leaves sofa 3. The listing by slot name
    // below does keep the withdrawn bed 2, so that it can be recycled.
    EXPECT_THAT(piecesIn(EquipmentUtils::GetPiecesBySlot(EquipmentTypes::LAND)), ElementsAre(3));
    EXPECT_THAT(piecesIn(EquipmentUtils::GetPiecesBySlotName(EquipmentTypes::HERO)), ElementsAre(1, 2));
    EXPECT_EQ(
        EquipmentService::GetEquipmentInstanceCount(EquipmentTypes::HERO, withdrawn->equipability->requiredSlotId), 1)
        << "without the one that is withdrawn";
    using Pieces = UserEquipmentInstanceExtension;
    const auto piece = EquipmentStore::Instance().userEquipmentInstances.At(2);
    // Without a usable definition the piece can rise no further and gives no attributes, but
    // selling it must still yield something.
    EXPECT_TRUE(Pieces::IsMaxProgression(*piece, A));
    EXPECT_TRUE(Pieces::GetCombinedEquipmentAttributes(*piece).IsEmpty());
    EXPECT_THAT(Pieces::GetSellRewardDescriptions(*piece), Not(IsEmpty()));
    Present({"Inventory/ChooseRecycleDialog", "dialog"}, ChooseRecycleViewPopulator::BuildArgs("hero"));
    EXPECT_TRUE(player.Sees("Four-poster Bed"));
    // `Each` also accepts an empty list. It does not demand an error, only that any error there is
    // concerns 2002.
    EXPECT_THAT(log.TakeErrors(), Each(HasSubstr("Missing Equipment: 2002")));
}

TEST_F(FurnitureUI, TheDotsFollowSlotsAndNewTables) {
    Receive(R"({"user_lands": {"11": {"land_id": 11, "state": 600, "building_id": 11, "building_level": 1}}})");
    // The pointer serves only to tell the lambda its component type. It is null at both calls and
    // is never used.
    const auto start = []<class Source>(Source*) {
        const auto dot = SceneNode::Create("Dot")->AddComponent<Source>();
        dot->equipmentEntityType = EntityType::Land;
        dot->StartObserving();
        return dot;
    };
    const auto placeable = start(static_cast<EquippableEquipmentBadgeDataSource*>(nullptr));
    Own(1, sofa, 1, seat);
    Own(2, velvetSofa);
    // The velvet sofa is free, but the seat is taken. It counts as soon as piece 1 is gone, and
    // stops counting when piece 3 takes the seat.
    EXPECT_EQ(placeable->GetCount(), 0);
    Lose(1);
    EXPECT_EQ(placeable->GetCount(), 1);
    Own(3, sofa, 1, seat);
    EXPECT_EQ(placeable->GetCount(), 0);
    Lose(3);

    const auto kind = New<Equipment>(*PelloryEquipmentExtension::Find(velvetSofa));
    kind->active = false;
    ReceiveTables(Format(R"({{"equipment": {{"1002": {0}}}}})", ToJson(*kind)));
    EXPECT_EQ(placeable->GetCount(), 0);

    // Marks what is there as viewed before the observer starts, so it begins at 0 and the new
    // product alone accounts for the 1.
    EquipmentStore::Instance().MarkEquipmentInstancesViewedForSlot(EntityType::Land, seat);
    const auto unviewed = start(static_cast<UnviewedEquipmentBadgeDataSource*>(nullptr));
    EXPECT_EQ(unviewed->GetCount(), 0);
    ReceiveTables(R"({"equipment_products": {
        "1001": {"sale": {"equipment_id": 1001, "product_id": "sale", "active": true}}}})");
    EXPECT_EQ(unviewed->GetCount(), 1);
}

TEST_F(FurnitureUI, TheChosenSlotStaysThoughItMovesInTheList) {
    // The equipment id doubles as the instance id, so `Lose(sofa)` removes the sofa.
    for (const int equipmentId : {sofa, lamp, 1004})
        Own(equipmentId, equipmentId);
    Present({"Inventory/InventoryDialog", "dialog"});
    player.Tap("Home");
    player.Tap("Slot");
    player.Tap("Lamp");
    // With the sofa gone its slot leaves the options and the lamp's slot moves up. A choice kept
    // by position would now point to another slot.
    Lose(sofa);
    EXPECT_TRUE(player.Sees("Floor Lamp"));
    EXPECT_FALSE(player.Sees("Seaside Print"));
}

TEST_F(FurnitureUI, ASearchEndsWithItsRoom) {
    for (const int equipmentId : {sofa, lamp, stove})
        Own(equipmentId, equipmentId);
    Present({"Inventory/InventoryDialog", "dialog"});
    player.Tap("Home");
    player.Tap("Search");
    player.Type("Search Text", "lamp");
    player.Tap("Confirm");
    player.Tap("Kitchen");
    // This changes the living room while the kitchen is shown. The room still has the lamp, so its
    // search must survive until the player returns.
    Lose(sofa);
    player.Tap("Living Room");
    EXPECT_TRUE(player.Sees("Floor Lamp") && player.Sees("Clear Search"));
    player.Tap("Kitchen");
    // The lamp was the last piece of the living room, so the room's tab goes and its search with
    // it. The stove, which does not match "lamp", must stay visible.
    Lose(lamp);
    EXPECT_FALSE(player.Sees("Living Room"));
    EXPECT_TRUE(player.Sees("Trusty Stove"));
}

} // namespace
} // namespace Pellory
