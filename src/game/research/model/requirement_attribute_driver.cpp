#include "game/research/model/requirement_attribute_driver.h"

#include "game/research/model/requirement_store.h"
#include "game/research/model/user_requirement_extension.h"

namespace Pellory {

void RequirementAttributeDriver::Setup() {
    observedStore->userRequirements.Observe({this, &RequirementAttributeDriver::UpdateSources});
}

void RequirementAttributeDriver::WriteSources() {
    AttributeValues granted;
    for (const auto& [id, held] : observedStore->userRequirements) {
        const Ref<RequirementLevel> level = UserRequirementExtension::GetCurrentRequirementLevel(*held);
        if (level && UserRequirementExtension::NotExpired(*held))
            attributeStore->MergeAttributes(level->attributes, granted);
    }
    attributeStore->WriteAttributesToStore(granted, PermanentAttributeSourceId::SOURCE_ID_REQUIREMENT);
}

} // namespace Pellory
