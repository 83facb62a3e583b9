#pragma once

#include "game/common/ui/view_widget_populator.h"
#include "ui/views/view_layer_pair.h"

namespace Engine {
class ParticleSystem;
}

namespace Pellory {

class RazezeUpgradeLevelBasePopulator;
class SlidingInterface;

/// Where a hero's level, tier and rank are raised, each on a tab of its own. It lies over the hero's close-up.
class RazezeMainLevelUpPopulator final : public ViewWidgetPopulator {
public:
    /// `onShowMainScreen` runs as soon as the player goes back, for the carousel beneath it.
    static ValueList BuildArgs(int heroType, const Callback<>& onShowMainScreen, int defaultTab) {
        return {heroType, onShowMainScreen, defaultTab};
    }

    static void Describe(Fields<RazezeMainLevelUpPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ValueList& args) override;
    void StartRuntimePopulating() override;

private:
    void Refill();
    void OnTabSelected(int tabIndex);
    void OnBack();
    void OnStoreView();
    void PlayMaxCelebration(bool play);

    Handle<SlidingInterface> controls;
    std::vector<Handle<RazezeUpgradeLevelBasePopulator>> razezeTabControllers;
    Handle<ParticleSystem> maxCelebrationParticleSystem;
    ViewLayerPair storeViewPair;

    int heroType = 0;
    int currentSelectedTab = 1;
    Callback<> onShowMainScreen;
};

} // namespace Pellory
