#pragma once

#include "game/common/ui/view_widget_populator.h"

namespace Pellory {

struct RazezeDetailData;

/// Raises the level of one hero, in a view of its own. It ends at the tier's level cap.
class RazezeUpgradeLevelViewPopulator final : public ViewWidgetPopulator {
public:
    static void Describe(Fields<RazezeUpgradeLevelViewPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ValueList& args) override;
    void StartRuntimePopulating() override;

private:
    void UpdateData();

    Ref<RazezeDetailData> detail;
    int heroType = 0;
};

} // namespace Pellory
