#pragma once

#include "game/common/toasts/toast_producer.h"
#include "game/equipment/records/user_equipment_instance.h"

namespace Pellory {

/// Shows a toast whenever the level or tier of one of the player's pieces of furniture has risen.
class EquipmentToastProducer final : public AbstractToastProducer {
public:
    void StartProducing() override;

private:
    void ProduceEquipmentToasts(const Dictionary<int64_t, Ref<UserEquipmentInstance>>& previousPieces);
};

} // namespace Pellory
