#pragma once

#include "game/common/toasts/timer_toast_producer.h"
#include "game/home/records/construction.h"

namespace Pellory {

/// Creates the toasts that say that the upgrade of a room can be completed.
class CityToastProducer final : public TimerToastProducer<Construction> {
public:
    void StartProducing() override;

private:
    void ProduceReadyToCompleteToast(const Construction& construction, const Callback<bool()>& isOutdated) override;
};

} // namespace Pellory
