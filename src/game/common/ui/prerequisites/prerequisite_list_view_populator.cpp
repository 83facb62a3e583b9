#include "game/common/ui/prerequisites/prerequisite_list_view_populator.h"

#include "engine/data/type_registry.h"
#include "game/common/ui/prerequisites/prerequisite_widget_data_factory.h"
#include "observation/prerequisites/prerequisite_set.h"

namespace Pellory {

ListRef PrerequisiteListViewPopulator::BuildArgs(const std::string& title, const Ref<PrerequisiteSet>& prerequisites,
                                                 const std::string& unmetRequirementMessage) {
    return {title, prerequisites, unmetRequirementMessage};
}

void PrerequisiteListViewPopulator::RuntimeSetup(const ListRef& args) {
    ReadArguments(args, title, prerequisites, unmetRequirementMessage);
}

void PrerequisiteListViewPopulator::StartRuntimePopulating() {
    using enum PrerequisiteWidgetDataFactory::PrerequisiteCellType;
    widgetData["title_text"] = title;
    widgetData["unmet_requirement_text"] = unmetRequirementMessage;
    // Adds only the conditions to the empty list, without headings such as "Any ONE of the following". The view could
    // have a different cell for each kind of condition.
    widgetData["requirements"] = PrerequisiteWidgetDataFactory::Populate(
        /*cells=*/{}, prerequisites, /*cellTypes=*/{BASIC_PREREQUISITE},
        /*useUniversalCellForBasicPrerequisites=*/false);
    SetDirty();
}

const Registration prerequisiteListViewPopulator([](TypeRegistry& types) {
    types.Add<PrerequisiteListViewPopulator>();
});

} // namespace Pellory
