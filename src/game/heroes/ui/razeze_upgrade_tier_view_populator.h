#pragma once

#include "game/common/ui/view_widget_populator.h"
#include "game/heroes/ui/hero_tier_up.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

struct RazezeDetailData;
struct UserHero;

/// A view in which the player can raise a hero's tier. When the hero reaches the next tier, this view closes and
/// another one shows the results.
class RazezeUpgradeTierViewPopulator final : public ViewWidgetPopulator {
public:
    static void Describe(Fields<RazezeUpgradeTierViewPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ListRef& args) override;
    void StartRuntimePopulating() override;
    void StopRuntimePopulating() override { tierUp.OnHidden(); }

private:
    void UpdateTierInfo();
    void ShowResults(const UserHero& hero, int previousTier);

    Ref<RazezeDetailData> detailData;
    ViewLayerPair tierUpCelebrationViewLayerPair;
    HeroTierUp tierUp{*this, widgetData};
    int heroType = 0;
    /// The hero's tier when the view was last filled.
    std::optional<int> shownTier;
};

} // namespace Pellory
