/*
 * Checks how furniture is placed in slots, swapped, taken out and bought, and what a placed piece
 * adds to a room's production. The helpers turn each step into a call to the server. The tests
 * then judge the pieces or the refusal in the answer, and the rows the server has saved. New
 * pieces are numbered on from the 17 a player starts with, so the first purchase of a test is
 * piece 18.
 */
#include "tests/localserver/game_fixture.h"

#include <gmock/gmock.h>

#include <cmath>

namespace LocalServer {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

/// The tests use furniture that every new player has. Piece 1 is the sofa in the living room, and pieces 9 and 10 are
/// in Otto's bedroom. Pieces 12 to 17 are in the storage: 12 is another sofa, 15 another bed, and 16 a bed for heroes
/// of level 2.
class LocalServerFurnitureSlots : public LocalServerGame {
protected:
    // `kind` picks both the route and the name of the wearer's parameter. Equip("hero", 10, 1,
    // ...) posts to equipment/hero/equip with hero_type 1, while "land" sends the same number as
    // land_id.
    Value Equip(const std::string& kind, int piece, int wearer, const char* slot) {
        return Post("equipment/" + kind + "/equip", {{"user_equipment_instance_id", piece},
                                                     {kind == "hero" ? "hero_type" : "land_id", wearer},
                                                     {"slot_id", slot}});
    }
    Value Replace(int piece, int replacement, int land, const char* slot) {
        return Post("equipment/land/equip_replace", {{"user_equipment_replacee_instance_id", piece},
                                                     {"user_equipment_replacer_instance_id", replacement},
                                                     {"land_id", land},
                                                     {"slot_id", slot}});
    }
    Value Unequip(const char* kind, int piece) {
        return Post(Format("equipment/{0}/unequip", kind), {{"user_equipment_instance_id", piece}});
    }
    Value Buy(const char* kind, int equipment) {
        return Post(Format("equipment/{0}/buy", kind), {{"equipment_id", equipment}, {"product_id", "standard"}});
    }
    // A piece that is in no slot reads as an empty text here.
    std::string SlotOf(int piece) {
        return server.Saved(Format("user_equipment_instances.{0}.attached_slot_id", piece)).ToString();
    }
    static std::vector<std::string> PiecesIn(const Value& answer) {
        return answer.Get("user_equipment_instances").AsDictionary().Keys();
    }
};

TEST_F(LocalServerFurnitureSlots, PiecesMoveBetweenSlotsThatFitThem) {
    // The swap changes two rows, so the answer has to carry the piece that left as well as the one
    // that came.
    EXPECT_THAT(PiecesIn(Replace(1, 12, 1, "living_room_seat")), ElementsAre("1", "12"));
    EXPECT_EQ(SlotOf(1), "");
    EXPECT_EQ(SlotOf(12), "living_room_seat");

    // Piece 10 is still in a bedroom, and a placed piece has to be taken out before it can be
    // equipped again.
    EXPECT_THAT(Equip("hero", 10, 1, "furniture_east").ToString(), HasSubstr("in use"));
    EXPECT_THAT(PiecesIn(Unequip("hero", 10)), ElementsAre("10"));
    Equip("hero", 10, 1, "furniture_east");
    EXPECT_EQ(server.Saved("user_equipment_instances.10.attached_entity_id"), 1);
}

TEST_F(LocalServerFurnitureSlots, RefusesWhatDoesNotFit) {
    Unequip("hero", 9);
    // The calls run in order while the array is filled, before the first answer is judged. Each
    // refusal must leave the pieces as they were, or the cases after it would start from another
    // state.
    const struct {
        Value answer;
        const char* reason;
    } cases[] = {
        {Equip("land", 12, 1, "living_room_seat"), "already furniture in this slot"},
        {Equip("land", 12, 1, "living_room_lamp"), "doesn't fit"},
        {Equip("land", 12, 1, "nowhere"), "doesn't fit"},
        {Equip("land", 12, 2, "living_room_seat"), "higher level"},
        {Equip("land", 12, -1, "living_room_seat"), "higher level"},
        {Equip("hero", 12, 1, "furniture_west"), "can't use this furniture"},
        {Equip("hero", 15, 3, "furniture_west"), "higher level"},
        {Equip("hero", 16, 2, "furniture_west"), "higher level"},
        {Equip("land", 99, 1, "living_room_seat"), "no longer have"},
        {Replace(1, 2, 1, "living_room_seat"), "in use"},
        {Replace(1, 1, 1, "living_room_seat"), "in use"},
        {Replace(2, 12, 1, "living_room_seat"), "has changed"},
        {Unequip("land", 9), "can't use this furniture"},
    };
    for (const auto& [answer, reason] : cases)
        EXPECT_THAT(answer.ToString(), HasSubstr(reason));
    EXPECT_EQ(SlotOf(1), "living_room_seat");
    EXPECT_EQ(SlotOf(12), "");
}

TEST_F(LocalServerFurnitureSlots, APurchaseIsAnsweredWithTheNewPieceAlone) {
    EXPECT_THAT(PiecesIn(Buy("hero", 2001)), ElementsAre("18"));
    EXPECT_EQ(server.Saved("resources.3.amount"), 350);

    EXPECT_THAT(Buy("land", 2001).ToString(), HasSubstr("can't use this furniture"));
    EXPECT_THAT(Buy("land", 1002).ToString(), HasSubstr("have to do something else"));
    EXPECT_THAT(Buy("land", 5).ToString(), HasSubstr("isn't in the game any more"));
    server.SetLivingRoom(2);
    // The refused purchases took no number, so the piece after 18 is 19.
    EXPECT_THAT(PiecesIn(Buy("land", 1002)), ElementsAre("19"));
    EXPECT_EQ(server.Saved("user_equipment_instances.19.c_progression"), 2);
    server.ChangePlayer(R"({"resources": {"1": {"amount": 100}}})");
    EXPECT_THAT(Buy("land", 1001).ToString(), HasSubstr("enough Coins"));
    EXPECT_TRUE(server.Saved("user_equipment_instances.20").IsNull());
}

TEST_F(LocalServerFurnitureSlots, WhatStandsInARoomAddsToWhatItMakes) {
    server.SetLivingRoom(2);
    // Piece 3 goes before the first measurement, so that it counts in neither figure.
    Unequip("land", 3);
    // The saved rate is per second, so it is multiplied by 60. Rounding removes the floating-point
    // remainder, which would upset the exact comparisons below.
    const auto coinsAMinute = [&] { return std::round(server.Saved("resources.1.rate").As<double>() * 60); };
    const double before = coinsAMinute();
    Buy("land", 1012);
    // Neither this answer nor that of the purchase is checked. If one of them were a refusal, the
    // 10 coins a minute would be missing below.
    Equip("land", 18, 1, "living_room_picture");
    EXPECT_EQ(coinsAMinute(), before + 10);
    Unequip("land", 18);
    EXPECT_EQ(coinsAMinute(), before);
}

} // namespace
} // namespace LocalServer
