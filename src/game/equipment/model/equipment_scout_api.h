#pragma once

#include "game/equipment/model/equipment_scouting_packet.h"
#include "net/base_api.h"

namespace Pellory {

class EquipmentScoutAPI : public BaseAPI {
public:
    /// The furniture on show in another player's home.
    static void GetEquippedEquipmentForUser(int userId, RemoteSuccessCallback<EquipmentScoutingPacket> success,
                                            RemoteFailureCallback<> failure);
};

} // namespace Pellory
