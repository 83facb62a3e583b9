/*
 * Declares the populator of the gauntlet's HUD button, which follows one gauntlet model at a time
 * and opens the gauntlet view on a click.
 */
#pragma once

#include "game/common/records/timer_state.h"
#include "ui/views/view_layer_pair.h"
#include "ui/widgets/on_enable_widget_populator.h"

namespace Pellory {

class IGauntletQuestModel;

/// Shows the gauntlet on the HUD while the player takes part in one.
class GauntletQuestHudPopulator final : public OnEnableWidgetPopulator {
public:
    static void Describe(Fields<GauntletQuestHudPopulator>& fields);

private:
    void RuntimeInitialize() override;
    void StartRuntimePopulating() override;
    void StopRuntimePopulating() override { modelObservation.Clear(); }

    void SwitchToCurrentGauntlet();
    void OnQuestEnded();
    void OnQuestTimerEnded(TimerState state);
    void OnShowQuest();

    void UpdateView(const Ref<IGauntletQuestModel>& model);
    void PopulateHudVisibility();

    ViewLayerPair gauntletQuestViewLayerPair;
    // Holds the observers of the current model and its timer. They are separate from
    // `observations`, so switching gauntlets can clear them without losing the observers of the
    // manager.
    ObservationSet modelObservation;
};

} // namespace Pellory
