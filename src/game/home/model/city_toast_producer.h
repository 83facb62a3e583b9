#pragma once

#include "game/home/model/construction.h"
#include "game/services/toasts/timer_toast_producer.h"

namespace Pellory {

/// Tells the player that a room's upgrade is ready to be completed.
class CityToastProducer final : public TimerToastProducer<Construction> {
public:
    void StartProducing() override;

private:
    void ProduceReadyToCompleteToast(const Construction& construction) override;
};

} // namespace Pellory
