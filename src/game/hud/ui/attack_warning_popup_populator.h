#pragma once

#include "game/common/ui/view_widget_populator.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

/// Says that an enemy is coming, and leads to who that is and to what protects the player.
class AttackWarningPopupPopulator final : public ViewWidgetPopulator {
public:
    static void Describe(Fields<AttackWarningPopupPopulator>& fields);

protected:
    void AddCallbacks() override;

private:
    void OnIncomingMarch() { Leave(incomingMarchViewPair); }
    void OnDefense() { Leave(defenseViewPair); }
    void Leave(const ViewLayerPair& next);

    ViewLayerPair incomingMarchViewPair;
    ViewLayerPair defenseViewPair;
};

} // namespace Pellory
