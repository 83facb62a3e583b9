#include "game/equipment/model/equipment_scout_api.h"

#include <algorithm>

namespace Pellory {
namespace {

/// Whether this member of the answer contains furniture. Such a member contains a dictionary for each hero or land,
/// which maps slot ids to pieces.
bool HoldsFurniture(const Value& member) {
    const auto isPiece = [](const auto& slot) { return !slot.value.Get("equipment_id").IsNull(); };
    const auto isWearer = [&](const auto& wearer) {
        return std::ranges::any_of(wearer.value.template AsOrDefault<DictionaryRef>(), isPiece);
    };
    return std::ranges::any_of(member.AsOrDefault<DictionaryRef>(), isWearer);
}

/// Reads only the members of the answer that contain furniture. The answer also has others, such as "server_time".
EquipmentScoutingPacket ReadPacket(const Value& answer) {
    const DictionaryRef furniture = answer.AsOrDefault<DictionaryRef>().Clone();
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
