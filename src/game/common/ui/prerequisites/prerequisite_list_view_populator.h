#pragma once

#include "game/common/ui/view_widget_populator.h"

namespace Nuvo {
struct PrerequisiteSet;
}

namespace Pellory {

/// Lists the conditions of one set as they stand when it is shown: "Common/PrerequisiteListPopup".
class PrerequisiteListViewPopulator : public ViewWidgetPopulator {
public:
    static ValueList BuildArgs(const std::string& title, const Ref<PrerequisiteSet>& requirements,
                               const std::string& unmetRequirementMessage);

protected:
    void RuntimeSetup(const ValueList& args) override;
    void StartRuntimePopulating() override;

private:
    std::string title;
    Ref<PrerequisiteSet> requirements;
    std::string unmetRequirementMessage;
};

} // namespace Pellory
