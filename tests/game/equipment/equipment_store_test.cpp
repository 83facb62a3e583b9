/*
 * Plays server packets and answers into the running game and checks what EquipmentStore and the
 * code around it make of them: calls sent, badge counts, prerequisites, attributes, popups and
 * marks for things not yet viewed. Pieces turns a short list of Row into a packet, Receive
 * delivers it, and the tests then query the store or take the outgoing calls. State builds up
 * within a test, so the order of packets matters. Restart ends the application and starts it
 * again, which shows what has been kept in storage.
 */
#include "app/storage/base_user_key_value_storage.h"
#include "game/common/attributes/attribute_service.h"
#include "game/common/attributes/attribute_store.h"
#include "game/equipment/model/equipment_api.h"
#include "game/equipment/model/equipment_service.h"
#include "game/equipment/model/equipment_store.h"
#include "game/equipment/model/user_equipment_instance_extension.h"
#include "game/equipment/ui/equipment_badges.h"
#include "game/heroes/model/hero_store_utils.h"
#include "observation/prerequisites/basic_prerequisite_extension.h"
#include "observation/prerequisites/prerequisite_service.h"
#include "observation/prerequisites/prerequisite_set.h"
#include "tests/game/harness/game_fixture.h"

namespace Pellory {
namespace {

using enum EntityType;
using testing::ElementsAre;
using testing::HasSubstr;

constexpr int sofa = 1001;
constexpr int fourPoster = 2002;
const std::string seat = "living_room_seat";
const std::string west = "furniture_west";

// Callers use designated initializers, which must follow the order of declaration, so moving a
// field breaks calls such as {.id = 5, .wearer = Land, .slot = seat}.
struct Row {
    int64_t id;
    int equipmentId = sofa;
    int level = 1;
    std::optional<EntityType> wearer = {};
    int wearerId = 1;
    std::string slot = {};
    int rowVersion = 1;
};

std::string Pieces(const std::vector<Row>& rows) {
    Dictionary<int64_t, Ref<UserEquipmentInstance>> pieces;
    for (const Row& row : rows) {
        const Ref<UserEquipmentInstance> piece = pieces[row.id] = New<UserEquipmentInstance>();
        piece->instanceId = row.id;
        piece->equipmentId = row.equipmentId;
        piece->aProgression = row.level;
        piece->bProgression = piece->cProgression = 1;
        piece->attachedEntityType = row.wearer;
        // wearerId is 1 by default even for a piece that nobody wears, so it's passed on only
        // together with a wearer.
        piece->attachedEntityId = row.wearer ? std::optional(row.wearerId) : std::nullopt;
        piece->attachedSlotId = row.slot;
        piece->active = true;
        piece->rowVersion = row.rowVersion;
    }
    return R"({"user_equipment_instances": )" + ToJson(pieces) + "}";
}

bool IsMet(std::string_view group, std::string_view id, int operand) {
    // Doubled braces come out of Format as single ones. The group max_equipment_progression_a, the
    // id 1001 and the operand 2 give {"max_equipment_progression_a": {"ge": ["1001", 2]}}.
    return FromJson<Ref<PrerequisiteSet>>(Format(R"({{"{0}": {{"ge": ["{1}", {2}]}}}})", group, id, operand))->AreMet();
}

template <class Source>
Handle<Source> StartBadge(EntityType entityType) {
    const Handle<Source> source = SceneNode::Create("Badge")->AddComponent<Source>();
    source->equipmentEntityType = entityType;
    source->StartObserving();
    return source;
}

class EquipmentStoreTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        ReceiveGameState(R"({"user_lands": {"1": {"land_id": 1, "state": 600, "building_id": 1, "building_level": 1},
                                            "11": {"land_id": 11, "state": 600, "building_id": 11, "building_level": 1}}})");
    }

    static EquipmentStore& Store() { return EquipmentStore::Instance(); }

    static float HeroCharm(int heroType) {
        const AttributeSourceKey source(AttributeSourceType::SOURCE_TYPE_EQUIPMENT_HERO, heroType);
        return AttributeStore::Instance().UserAttributes().Get(source).Get("charm_addition");
    }

    void Restart(std::string_view gameState) {
        StopApplication();
        // The base SetUp is called rather than this class's own, which would send a game state
        // with the two lands ahead of the given one.
        GameTest::SetUp();
        ReceiveGameState(gameState);
    }
};

TEST_F(EquipmentStoreTest, APieceIsBoughtEquippedUpgradedAndSold) {
    const auto equippable = StartBadge<EquippableEquipmentBadgeDataSource>(Land);
    const auto unviewed = StartBadge<UnviewedEquipmentBadgeDataSource>(Land);
    const auto badges = [&] { return std::pair(equippable->GetCount(), unviewed->GetCount()); };
    // The lands may add status too, so later checks compare with this starting value: 5 more at
    // level 1, 10 more at level 2.
    const float status = AttributeService::Query("status");
    Spy rules;
    PrerequisiteService::ObservePrerequisiteGroup("max_equipment_progression_a", rules.Observer());
    EXPECT_EQ(badges(), std::pair(0, 0));

    Outcome<Ref<UserEquipmentStatePacket>> bought;
    LandEquipmentAPI::Buy(sofa, "standard", bought.Success(), bought.Failure(), false);
    ExpectCall("game/equipment/land/buy", {{"equipment_id", sofa}, {"product_id", "standard"}})
        .Answer(Pieces({{.id = 5}}));
    EXPECT_TRUE(bought.answer->userEquipmentInstances.Contains(5));
    EXPECT_EQ(badges(), std::pair(1, 1));
    EXPECT_TRUE(IsMet("max_equipment_progression_a_for_slot", seat, 1));
    EXPECT_FALSE(IsMet("max_equipped_equipment_progression_a_for_slot", seat, 1));
    Store().MarkEquipmentInstanceViewed(5);
    EXPECT_EQ(badges(), std::pair(1, 0));

    LandEquipmentAPI::EquipChecked(5, 1, seat, {}, {}, false);
    ExpectCall("game/equipment/land/equip", {{"user_equipment_instance_id", 5}, {"land_id", 1}, {"slot_id", seat}})
        .Answer(Pieces({{.id = 5, .wearer = Land, .slot = seat}}));
    EXPECT_EQ(badges(), std::pair(0, 0));
    EXPECT_EQ(AttributeService::Query("status"), status + 5);
    // Another land is named, yet no call may leave, because piece 5 is still attached to land 1.
    LandEquipmentAPI::EquipChecked(5, 2, seat, {}, {}, false);
    EXPECT_THAT(UntakenCalls(), testing::IsEmpty()) << "it is worn already";
    EXPECT_TRUE(IsMet("max_equipped_equipment_progression_a_for_slot", seat, 1));

    LandEquipmentAPI::ApplyXpAndUpgradeProgressionLevel(5, EquipmentProgressionType::A, 1, 80, 100, 2, {}, {}, true);
    const SentCall upgrade = TakeCall("game/equipment/land/apply_xp_and_upgrade_progression_level");
    // The idempotency key ends the body and its value isn't checked, so the comparison stops right
    // before it.
    EXPECT_THAT(upgrade.Body(),
                testing::StartsWith("user_equipment_instance_id=5&progression_type=A&resource_type=1&amount=80"
                                    "&expected_target_xp=100&expected_target_level=2&idempotency_key="));
    upgrade.Answer(Pieces({{.id = 5, .level = 2, .wearer = Land, .slot = seat}}));
    EXPECT_EQ(AttributeService::Query("status"), status + 10);
    EXPECT_TRUE(IsMet("max_equipment_progression_a", "1001", 2));
    EXPECT_FALSE(IsMet("max_equipment_progression_b", "1001", 2));

    // The mark is set while the sofa is owned, to show below that selling the last one clears it.
    Store().MarkAllUserEquipmentIdsUnboxed();
    EXPECT_TRUE(Store().IsEquipmentUnboxed(sofa));
    LandEquipmentAPI::Sell(5, {}, {}, false);
    ExpectCall("game/equipment/land/sell", {{"user_equipment_instance_id", 5}})
        .Answer(R"({"user_equipment_instances": {"5": null}})");
    EXPECT_EQ(AttributeService::Query("status"), status);
    EXPECT_FALSE(EquipmentService::IsEquipped(Land, 1, seat));
    EXPECT_EQ(EquipmentService::GetOwnedInstanceCount(sofa), 0);
    EXPECT_FALSE(Store().IsEquipmentUnboxed(sofa));
    // The count matches the four answers that changed pieces: purchase, equip, upgrade and sale.
    // Viewing, unboxing and the equip that was held back must not add to it.
    EXPECT_EQ(rules.TakeCount(), 4);
}

TEST_F(EquipmentStoreTest, APieceThatCameWithItsHeroKnowsThemAtOnce) {
    Receive(R"({"user_heroes": {"1": {"hero_type": 1, "active": false}}})");
    Ref<Object> wearer;
    const auto look = [&] {
        wearer = UserEquipmentInstanceExtension::GetAttachedEntity(*Store().userEquipmentInstances.At(5));
    };
    Store().userEquipmentInstances.Observe({&Store(), look});
    // This is called while the hero is inactive, so a list of hired heroes kept from this moment
    // would lack hero 1 when the piece arrives.
    HeroStoreUtils::GetHiredHeroes();
    // Hero and piece must share one packet: substr(1) drops the opening brace of Pieces so that
    // the two objects join. The observer looks for the wearer while the packet is being taken in,
    // so the hero has to be known by then.
    Receive(R"({"user_heroes": {"1": {"hero_type": 1, "active": true}},)" +
            Pieces({{.id = 5, .equipmentId = fourPoster, .wearer = Hero, .slot = west}}).substr(1));
    EXPECT_TRUE(wearer);
}

TEST_F(EquipmentStoreTest, AnUnmetRuleLeadsToThePieceOrToItsSlot) {
    const auto destination = [](std::string_view group, const std::string& slotId) {
        BasicPrerequisite leaf;
        leaf.prerequisiteId = sofa;
        leaf.prerequisiteIdString = slotId;
        leaf.operand = 9;
        const auto params = BasicPrerequisiteExtension::GetPrerequisiteNotMetActionParams(leaf, group);
        return params ? params->Get(0).As<std::string>() : "";
    };
    const auto destinations = [&] {
        return std::vector{destination("max_equipment_progression_a", ""),
                           destination("max_equipment_progression_a_for_slot", seat),
                           destination("max_equipment_progression_a_for_slot", west)};
    };
    const std::string detail = "Equipment/FurnitureDetailDialog";
    const std::string preview = "Equipment/FurnitureSlotPreviewPopup";
    EXPECT_THAT(destinations(), ElementsAre("", "Equipment/FurnitureSlotInventoryPopup", "Common/CallbackOverlay"));
    Receive(Pieces({{.id = 5, .wearer = Land, .slot = seat}, {.id = 6, .equipmentId = fourPoster}}));
    // The seat is filled, so its rule leads to the preview. The piece for the west slot isn't worn
    // yet, so that rule leads to the piece's detail until the next packet attaches it.
    EXPECT_THAT(destinations(), ElementsAre(detail, preview, detail));
    Receive(Pieces({{.id = 6, .equipmentId = fourPoster, .wearer = Hero, .slot = west, .rowVersion = 2}}));
    EXPECT_THAT(destinations(), ElementsAre(detail, preview, preview));

    // The slot now lies in a group of land 1 and in one of land 2. Piece 5 sits on land 1, so the
    // seat looked up on land 2 is empty, and the preview gives way to the inventory popup.
    ReceiveTables(R"({
        "equipment_slot_groups": {"kitchen": {"living_room_seat": {"active": true}}},
        "land_equipment_slot_groups": {"1": {"equipment_slot_group_id": "kitchen", "active": true},
                                       "2": {"equipment_slot_group_id": "living_room", "active": true}}})");
    EXPECT_EQ(destination("max_equipment_progression_a_for_slot", seat), "Equipment/FurnitureSlotInventoryPopup")
        << "the first group with the slot is that of land 2";

    ReceiveTables(R"({"equipment": {"1001": null}})");
    EXPECT_EQ(destination("max_equipment_progression_a", ""), "") << "the tables lack the piece";
    EXPECT_THAT(log.TakeErrors(), ElementsAre(HasSubstr("Missing Equipment: 1001")));
}

TEST_F(EquipmentStoreTest, HeroCallsNameTheHero) {
    Receive(Pieces({{.id = 5, .wearer = Hero, .slot = west}, {.id = 6}}));
    HeroEquipmentAPI::EquipReplaceChecked(5, 6, 1, west, {}, {}, false);
    ExpectCall("game/equipment/hero/equip_replace", {{"user_equipment_replacee_instance_id", 5},
                                                     {"user_equipment_replacer_instance_id", 6},
                                                     {"hero_type", 1},
                                                     {"slot_id", west}});
    HeroEquipmentAPI::SellMany({5, 6}, {}, {}, false);
    EXPECT_THAT(TakeCall("game/equipment/hero/sell_many").Body(),
                testing::StartsWith("user_equipment_instance_ids=5&user_equipment_instance_ids=6&idempotency_key="));
}

TEST_F(EquipmentStoreTest, ASwapEndsTheSameInEitherRowOrderAndStaleRowsAreIgnored) {
    const Row off{.id = 5, .rowVersion = 7}, on{.id = 6, .wearer = Land, .slot = seat, .rowVersion = 7};
    // When the row of piece 6 comes first, it takes the seat while 5 still holds it, and the row
    // that then takes 5 off must not empty the seat. The second round starts with version 7 again,
    // so an equal version has to be accepted.
    for (const std::vector<Row>& swap : {std::vector{off, on}, std::vector{on, off}}) {
        Receive(Pieces({{.id = 5, .wearer = Land, .slot = seat, .rowVersion = 7}, {.id = 6, .rowVersion = 7}}));
        Receive(Pieces(swap));
        EXPECT_EQ(Store().GetEquipmentInSlot(Land, 1, seat)->instanceId, 6);
    }
    // Version 5 is lower than the 7 already held. If this row counted, it would take piece 6 out
    // of the seat.
    Receive(Pieces({{.id = 6, .rowVersion = 5}}));
    EXPECT_TRUE(EquipmentService::IsEquipped(Land, 1, seat));
    EXPECT_THROW(Store().GetEquipmentInSlot(Unknown, 1, seat), ArgumentError);
}

TEST_F(EquipmentStoreTest, DrawnAttributesFollowThePieceAndItsUnlocks) {
    const auto draw = [&](std::string_view unlocks) {
        Receive(Format(R"({{"user_equipment_attribute_unlocks": {{"5": {0}}}}})", unlocks));
    };
    Receive(Pieces({{.id = 5, .equipmentId = fourPoster, .wearer = Hero, .slot = west}}));
    // Item 1 comes with version 4, so item 2 with version 3 is stale, and the empty object after
    // it removes nothing. The charm of 2 therefore still comes from item 1.
    draw(R"({"1": {"pool_item_id": 1, "active": true, "row_version": 4}})");
    draw(R"({"1": {"pool_item_id": 2, "active": true, "row_version": 3}})");
    draw("{}");
    EXPECT_EQ(HeroCharm(1), 2);

    // The unlocks belong to the piece and aren't sent again, so moving the piece has to carry
    // their effect from hero 1 to hero 2.
    Receive(Pieces({{.id = 5, .equipmentId = fourPoster, .wearer = Hero, .wearerId = 2, .slot = west}}));
    EXPECT_EQ(std::pair(HeroCharm(1), HeroCharm(2)), std::pair(0.f, 2.f));
    draw("null");
    EXPECT_EQ(HeroCharm(2), 0);
}

TEST_F(EquipmentStoreTest, PiecesThatTheTablesLackOrThatFitAnyEntityAreHeld) {
    // Equipment 7 names a slot but no entity type, so a piece of it also fits a hero.
    ReceiveTables(
        R"({"equipment": {"7": {"equipment_id": 7, "active": true, "equipability": {"required_slot_id": "living_room_lamp"}}}})");
    Receive(Pieces({{.id = 5, .equipmentId = 7},
                    {.id = 6, .equipmentId = 99, .wearer = Land, .slot = seat},
                    {.id = 8, .wearer = Unknown, .slot = seat}}));
    EXPECT_THAT(log.TakeErrors(), ElementsAre(HasSubstr("Missing Equipment: 99")));
    EXPECT_TRUE(EquipmentService::IsEquipped(Land, 1, seat));
    EXPECT_TRUE(Store().ExistsUnequippedEquipmentInSlot(Hero, "living_room_lamp"));
    EXPECT_FALSE(Store().ExistsEquipableEmptyEquipmentSlotsForEntity(Land, 1));

    Receive(R"({"user_equipment_instances": {"5": null, "6": null, "404": null}})");
    EXPECT_FALSE(Store().ExistsUnequippedEquipmentInSlot(Hero, "living_room_lamp"));
    EXPECT_FALSE(Store().IsUnviewedEquipmentInstance(5));
}

TEST_F(EquipmentStoreTest, WhatIsNewStaysUnviewedAcrossARestart) {
    Receive(Pieces({{.id = 5}, {.id = 6, .wearer = Land, .slot = seat}}));
    // Piece 5 was new before the restart and stays so. Piece 6 had been worn, which counts as
    // viewed even though it comes back loose, and 7 arrives with the login state, which doesn't
    // make it new.
    Restart(Pieces({{.id = 5}, {.id = 6}, {.id = 7}}));
    EXPECT_THAT(Store().GetUnviewedEquipmentInstanceIdsInSlot(Land, seat), ElementsAre(5));
    EXPECT_FALSE(Store().ExistsUnviewedEquipmentProductsInSlot(Land, seat));
    ReceiveTables(R"({"equipment_products": {
        "1002": {"sale": {"equipment_id": 1002, "product_id": "sale", "active": true}},
        "1001": {"ended": {"equipment_id": 1001, "product_id": "ended", "active": false}}}})");
    EXPECT_THAT(Store().GetUnviewedEquipmentProductIdsInSlot(Land, seat), ElementsAre(1002));
    EXPECT_FALSE(Store().ExistsUnviewedEquipmentForEntityType(Hero));

    Spy previews(Store().previewedEquipmentObservable);
    EXPECT_TRUE(Store().ExistsUnviewedEquipmentPreviewInSlot(Land, seat));
    Store().MarkEquipmentPreviewedForSlot(Land, seat);
    // The second call changes nothing, so the observable must fire just once.
    Store().MarkEquipmentPreviewedForSlot(Land, seat);
    EXPECT_EQ(previews.TakeCount(), 1);
    EXPECT_FALSE(Store().ExistsUnviewedEquipmentPreviewInSlot(Land, seat));

    // Pieces and products are marked separately: after this call the active offer for 1002 still
    // keeps the slot unviewed.
    Store().MarkEquipmentInstancesViewedForSlot(Land, seat);
    EXPECT_TRUE(Store().ExistsUnviewedEquipmentInSlot(Land, seat));
    Store().MarkEquipmentProductsViewedForSlot(Land, seat);
    EXPECT_FALSE(Store().ExistsUnviewedEquipmentInSlot(Land, seat));
}

TEST_F(EquipmentStoreTest, OnANewDeviceNothingThatIsOwnedIsNewButWhatComesThenIs) {
    Receive(Pieces({{.id = 5}}));
    // A further game state in the same session leaves the sofa boxed. When the application starts
    // anew and gets it with the login state, it counts as unboxed.
    ReceiveGameState(Pieces({{.id = 5}}));
    EXPECT_FALSE(Store().IsEquipmentUnboxed(sofa));
    Restart(Pieces({{.id = 5}}));
    EXPECT_TRUE(Store().IsEquipmentUnboxed(sofa));
}

TEST_F(EquipmentStoreTest, ABadgeHearsOfAHeroWhoMovesIn) {
    Receive(Pieces({{.id = 5, .equipmentId = fourPoster}}));
    const auto equippable = StartBadge<EquippableEquipmentBadgeDataSource>(Hero);
    EXPECT_EQ(equippable->GetCount(), 0);
    // No equipment packet comes here, so the badge has to react to heroes as well as to pieces to
    // get from 0 to 1.
    Receive(
        R"({"user_heroes": {"1": {"hero_type": 1, "active": true, "hero_tier": 1, "hero_rank": 1, "level": 1, "post_id": 11}}})");
    EXPECT_EQ(equippable->GetCount(), 1);
}

TEST_F(EquipmentStoreTest, ADamagedPreferenceDoesNotStopTheLogin) {
    // Broken JSON is stored before the restart. Reading it must not keep the login from taking in
    // piece 5.
    BaseUserKeyValueStorage::Instance().SetString(EquipmentStore::KEY_VIEWED_EQUIPMENT_PRODUCTS, "[{");
    Restart(Pieces({{.id = 5}}));
    EXPECT_EQ(EquipmentService::GetOwnedInstanceCount(sofa), 1);
    EXPECT_FALSE(Store().ExistsUnviewedEquipmentForEntityType(Land));
}

} // namespace
} // namespace Pellory
