#pragma once

#include "game/equipment/model/equipment_store.h"
#include "game/equipment/model/pellory_equipment_extension.h"
#include "tests/journeys/journey_fixture.h"

namespace Pellory {

/// At first, the player has a living room at level 1, and no furniture. `Own` adds some.
class FurnitureTest : public JourneyTest {
protected:
    static constexpr int sofa = 1001;
    static constexpr int velvetSofa = 1002;
    static constexpr int lamp = 1003;
    static constexpr int stove = 1005;
    static constexpr int bed = 2001;
    static constexpr const char* seat = "living_room_seat";

    void SetUp() override {
        JourneyTest::SetUp();
        ReceiveGameState(
            R"({"user_lands": {"1": {"land_id": 1, "state": 600, "building_id": 1, "building_level": 1}}})");
    }

    static DictionaryRef Row(int id, int equipmentId, int level = 1) {
        return {{"instance_id", id},  {"equipment_id", equipmentId}, {"a_progression", level},
                {"b_progression", 1}, {"c_progression", 1},          {"active", true}};
    }

    /// Gives the player a piece of furniture. If `slot` isn't empty, the piece is in this slot of the living room.
    Ref<UserEquipmentInstance> Own(int id, int equipmentId, int level = 1, const std::string& slot = {}) {
        const DictionaryRef row = Row(id, equipmentId, level);
        if (!slot.empty()) {
            row["attached_entity_type"] = EntityType::Land;
            row["attached_entity_id"] = 1;
            row["attached_slot_id"] = slot;
        }
        Receive({{"user_equipment_instances", DictionaryRef{{ToText(id), row}}}});
        return EquipmentStore::Instance().userEquipmentInstances.At(id);
    }
    /// Removes a piece, as if it had been sold on another device.
    void Lose(int id) {
        Receive({{"user_equipment_instances", DictionaryRef{{ToText(id), nullptr}}}});
        player.Settle();
    }

    void GrowRich() { Receive(R"({"resources": {"1": {"amount": 1000}, "3": {"amount": 1000}}})"); }
    static Ref<EquipmentProduct> Product(int id) { return EquipmentProductExtension::FromTuple({id, "standard"}); }
};

} // namespace Pellory
