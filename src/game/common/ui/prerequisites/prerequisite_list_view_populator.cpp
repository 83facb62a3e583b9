#include "game/common/ui/prerequisites/prerequisite_list_view_populator.h"

#include "engine/data/type_registry.h"
#include "game/common/ui/prerequisites/prerequisite_widget_data_factory.h"
#include "observation/prerequisites/prerequisite_set.h"

namespace Pellory {

ListRef PrerequisiteListViewPopulator::BuildArgs(const std::string& title, const Ref<PrerequisiteSet>& requirements,
                                                 const std::string& unmetRequirementMessage) {
    return {title, requirements, unmetRequirementMessage};
}

void PrerequisiteListViewPopulator::RuntimeSetup(const ListRef& args) {
    ReadArguments(args, title, requirements, unmetRequirementMessage);
}

void PrerequisiteListViewPopulator::StartRuntimePopulating() {
    using enum PrerequisiteWidgetDataFactory::PrerequisiteCellType;
    widgetData["title_text"] = title;
    widgetData["unmet_requirement_text"] = unmetRequirementMessage;
    widgetData["requirements"] = PrerequisiteWidgetDataFactory::Populate(
        /*cells=*/{}, requirements, {BASIC_PREREQUISITE}, /*useUniversalCellForBasicPrerequisites=*/false);
    SetDirty();
}

const Registration prerequisiteListViewPopulator([](TypeRegistry& types) {
    types.Add<PrerequisiteListViewPopulator>();
});

} // namespace Pellory
