#pragma once

#include "foundation/singletons/singleton_behaviour.h"
#include "game/store/records/product_details.h"
#include "observation/observation_set.h"

namespace Pellory {

/// Opens each timed promotion when the player has earned it.
class TimedProgressionPopUpController final : public SingletonBehaviour<TimedProgressionPopUpController> {
private:
    void OnStart() override;

    void OnTimedPromoToDisplayUpdate();
    void ShowTimedPromoPopUp();

    /// The one that was opened last.
    Ref<AbstractPromoProductDetails> timedPromoToDisplay;
    ObservationSet blockObservation;
};

} // namespace Pellory
