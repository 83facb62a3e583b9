#pragma once

#include "game/common/toasts/timer_toast_producer.h"
#include "game/research/records/user_requirement.h"

namespace Pellory {

/// Tells the player that a research is ready to be completed.
class ResearchToastProducer final : public TimerToastProducer<Research> {
public:
    void StartProducing() override;

private:
    void ProduceReadyToCompleteToast(const Research& research, const Callback<bool()>& isOutdated) override;
};

} // namespace Pellory
