/*
 * Asks the server which equipment the user with the given id has equipped, with the default call
 * options.
 */
#include "game/core/api/equipment_scout_api.h"

namespace Pellory {

void EquipmentScoutAPI::GetEquippedEquipmentForUser(int userId, RemoteSuccessCallback<EquipmentScoutingPacket> success,
                                                    RemoteFailureCallback<> failure) {
    Call("game/equipment/scout/scout_equipped_equipment", {{"target_user_id", userId}}, success, failure);
}

} // namespace Pellory
