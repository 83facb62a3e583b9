#include "game/equipment/model/equipment_scout_api.h"

#include <algorithm>

namespace Pellory {
namespace {

/// It lies three deep: in its slot, which lies with its wearer, under the wearer's kind.
bool HoldsFurniture(const Value& member) {
    const auto isPiece = [](const auto& slot) { return !slot.value.Get("equipment_id").IsNull(); };
    const auto isWearer = [&](const auto& wearer) {
        return std::ranges::any_of(wearer.value.template AsOr<ValueDictionary>(), isPiece);
    };
    return std::ranges::any_of(member.AsOr<ValueDictionary>(), isWearer);
}

/// The packet is the whole answer, where it lies among "server_time" and news of the player's own.
EquipmentScoutingPacket ReadPacket(const Value& answer) {
    const ValueDictionary furniture = answer.AsOr<ValueDictionary>().Clone();
    furniture.Entries().RemoveWhere([](const std::string&, const Value& member) { return !HoldsFurniture(member); });
    return BaseAPI::Convert<EquipmentScoutingPacket>(furniture);
}

} // namespace

void EquipmentScoutAPI::GetEquippedEquipmentForUser(int userId, RemoteSuccessCallback<EquipmentScoutingPacket> success,
                                                    RemoteFailureCallback<> failure) {
    const RemoteSuccessCallback<> onAnswer = [success](const Value& answer) { success(ReadPacket(answer)); };
    Call("game/equipment/scout/scout_equipped_equipment", {{"target_user_id", userId}}, onAnswer, failure);
}

} // namespace Pellory
