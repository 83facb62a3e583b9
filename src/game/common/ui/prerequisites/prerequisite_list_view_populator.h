#pragma once

#include "game/common/ui/view_widget_populator.h"

namespace Nuvo {
struct PrerequisiteSet;
}

namespace Pellory {

/// The view "Common/PrerequisiteListPopup", which lists the conditions of one prerequisite set. The list doesn't change
/// while the view is shown.
class PrerequisiteListViewPopulator : public ViewWidgetPopulator {
public:
    static ListRef BuildArgs(const std::string& title, const Ref<PrerequisiteSet>& prerequisites,
                             const std::string& unmetRequirementMessage);

protected:
    void RuntimeSetup(const ListRef& args) override;
    void StartRuntimePopulating() override;

private:
    std::string title;
    Ref<PrerequisiteSet> prerequisites;
    std::string unmetRequirementMessage;
};

} // namespace Pellory
