#pragma once

#include "game/common/ui/view_widget_populator.h"
#include "ui/views/view_layer_pair.h"

namespace Engine {
class ParticleSystem;
}

namespace Pellory {

class RazezeUpgradeLevelBasePopulator;
class SlidingInterface;

/// The view for raising a hero's level, tier and rank, with a tab for each. The close-up of the hero stays visible
/// behind it.
class RazezeMainLevelUpPopulator final : public ViewWidgetPopulator {
public:
    /// Returns the arguments of this view. `onShowMainScreen` runs as soon as the player goes back, so that the
    /// carousel can show its own controls again.
    static ListRef BuildArgs(int heroType, const Callback<>& onShowMainScreen, int defaultTab) {
        return {heroType, onShowMainScreen, defaultTab};
    }

    static void Describe(Fields<RazezeMainLevelUpPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ListRef& args) override;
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
