#pragma once

#include "game/common/ui/view_widget_populator.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

struct RazezeDetailData;

/// Raises the tier of one hero, in a view of its own. Once that is under way, it makes room for the results.
class RazezeUpgradeTierViewPopulator final : public ViewWidgetPopulator {
public:
    static void Describe(Fields<RazezeUpgradeTierViewPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ValueList& args) override;
    void StartRuntimePopulating() override;

private:
    void UpdateTierInfo();
    void TierUp();

    Ref<RazezeDetailData> detail;
    ViewLayerPair tierUpInfoViewLayerPair;
    ViewLayerPair tierUpCelebrationViewLayerPair;
    int heroType = 0;
};

} // namespace Pellory
