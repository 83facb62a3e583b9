#pragma once

#include "game/common/toasts/timer_toast_producer.h"
#include "game/research/records/user_requirement.h"

namespace Pellory {

/// Tells the player that a research is ready to be completed.
class ResearchToastProducer final : public TimerToastProducer<Research> {
public:
    void StartProducing() override;

private:
    Ref<PelloryToastManager::Toast> ReadyToCompleteToast(const Research& research) const override;
};

} // namespace Pellory
