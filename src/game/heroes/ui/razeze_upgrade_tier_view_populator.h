#pragma once

#include "game/common/ui/view_widget_populator.h"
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

private:
    void UpdateTierInfo();
    void ShowResults(const UserHero& hero, int previousTier);

    Ref<RazezeDetailData> detail;
    ViewLayerPair tierUpInfoViewLayerPair;
    ViewLayerPair tierUpCelebrationViewLayerPair;
    int heroType = 0;
    /// As last shown.
    std::optional<int> shownTier;
};

} // namespace Pellory
