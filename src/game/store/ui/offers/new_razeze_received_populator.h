#pragma once

#include "game/common/ui/view_widget_populator.h"

namespace Pellory {

struct Reward;

/// Announces a hero who has joined: the first of the rewards that it is opened with.
class NewRazezeReceivedPopulator final : public ViewWidgetPopulator {
private:
    void RuntimeInitialize() override;
    void DesignerInitialize() override;
    void RuntimeSetup(const ValueList& args) override;
    void StartRuntimePopulating() override;

    std::vector<Ref<Reward>> rewards;
};

} // namespace Pellory
