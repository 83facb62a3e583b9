#pragma once

#include "game/equipment/model/equipment_scouting_packet.h"
#include "net/base_api.h"

namespace Pellory {

class EquipmentScoutAPI : public BaseAPI {
public:
    /// Requests the furniture that another player's heroes and rooms use.
    static void GetEquippedEquipmentForUser(int userId, RemoteSuccessCallback<EquipmentScoutingPacket> success,
                                            RemoteFailureCallback<> failure);
};

} // namespace Pellory
