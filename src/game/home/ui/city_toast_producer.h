#pragma once

#include "game/common/toasts/timer_toast_producer.h"
#include "game/home/records/construction.h"

namespace Pellory {

/// Tells the player that a room's upgrade is ready to be completed.
class CityToastProducer final : public TimerToastProducer<Construction> {
public:
    void StartProducing() override;

private:
    Ref<PelloryToastManager::Toast> ReadyToCompleteToast(const Construction& construction) const override;
};

} // namespace Pellory
