#pragma once

#include "game/common/ui/view_widget_populator.h"
#include "game/heroes/ui/hero_tier_up.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

struct RazezeDetailData;
struct UserHero;

/// Raises the tier of one hero, in a view of its own. Once the hero is there, it makes room for the results.
class RazezeUpgradeTierViewPopulator final : public ViewWidgetPopulator {
public:
    static void Describe(Fields<RazezeUpgradeTierViewPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ValueList& args) override;
    void StartRuntimePopulating() override;
    void StopRuntimePopulating() override { tierUp.OnHidden(); }

private:
    void UpdateTierInfo();
    void ShowResults(const UserHero& hero, int previousTier);

    Ref<RazezeDetailData> detail;
    ViewLayerPair tierUpCelebrationViewLayerPair;
    HeroTierUp tierUp{*this, widgetData};
    int heroType = 0;
    /// As last shown.
    std::optional<int> shownTier;
};

} // namespace Pellory
