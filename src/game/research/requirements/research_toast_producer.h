#pragma once

#include "game/research/model/user_requirement.h"
#include "game/services/toasts/timer_toast_producer.h"

namespace Pellory {

/// Tells the player that a research is ready to be completed.
class ResearchToastProducer final : public TimerToastProducer<Research> {
public:
    void StartProducing() override;

private:
    void ProduceReadyToCompleteToast(const Research& research) override;
};

} // namespace Pellory
