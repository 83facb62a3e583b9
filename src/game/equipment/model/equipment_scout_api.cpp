#include "game/equipment/model/equipment_scout_api.h"

namespace Pellory {
namespace {

/// The packet is the whole answer, where it lies among such members as "server_time".
EquipmentScoutingPacket ReadPacket(const Value& answer) {
    const ValueDictionary maps = answer.AsOr<ValueDictionary>().Clone();
    maps.Entries().RemoveWhere([](const std::string&, const Value& member) { return !member.IsDictionary(); });
    return BaseAPI::Convert<EquipmentScoutingPacket>(maps);
}

} // namespace

void EquipmentScoutAPI::GetEquippedEquipmentForUser(int userId, RemoteSuccessCallback<EquipmentScoutingPacket> success,
                                                    RemoteFailureCallback<> failure) {
    const RemoteSuccessCallback<> onAnswer = [success](const Value& answer) { success(ReadPacket(answer)); };
    Call("game/equipment/scout/scout_equipped_equipment", {{"target_user_id", userId}}, onAnswer, failure);
}

} // namespace Pellory
