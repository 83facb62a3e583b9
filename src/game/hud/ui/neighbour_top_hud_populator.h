#pragma once

#include "game/common/ui/view_widget_populator.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

class HomeStoreNeighbourAdapter;

/// Whose home is being visited. Its arguments are that home's adapter, and what to call when the player leaves, in
/// whichever way the view is closed.
class NeighbourTopHudPopulator final : public ViewWidgetPopulator {
public:
    NeighbourTopHudPopulator();
    ~NeighbourTopHudPopulator() override;

    static void Describe(Fields<NeighbourTopHudPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ValueList& args) override;
    void StartRuntimePopulating() override;

private:
    void PopulateGiftingAvailability();
    void OnLeaveClicked();
    void OnLevelDetailsClicked();
    void OnGiftClicked();
    void OnViewWillTransition(TransitionType transition);

    ViewLayerPair giftingView;

    Ref<HomeStoreNeighbourAdapter> homeStoreAdapter;
    Callback<> onLeave;
    bool isLevelDetailsShown = false;
};

} // namespace Pellory
