/*
 * Builds the total of all granted attributes anew from the store's records, and writes it under a
 * single source id.
 */
#include "game/research/model/requirement_attribute_driver.h"

#include "game/research/model/requirement_store.h"
#include "game/research/model/user_requirement_extension.h"

namespace Pellory {

// Expiry doesn't change a record. This observer still learns of it, because `RequirementStore`
// puts the expired record again with `forceDiff`.
void RequirementAttributeDriver::Setup() {
    observedStore->userRequirements.Observe({this, &RequirementAttributeDriver::UpdateSources});
}

void RequirementAttributeDriver::WriteSources() {
    // Starts empty on each run, so removed or expired requirements add nothing to the new total.
    AttributeValues grantedAttributes;
    for (const auto& [id, userRequirement] : observedStore->userRequirements) {
        const Ref<RequirementLevel> level = UserRequirementExtension::GetCurrentRequirementLevel(*userRequirement);
        if (level && UserRequirementExtension::NotExpired(*userRequirement))
            attributeStore->MergeAttributes(level->attributes, /*target=*/grantedAttributes);
    }
    attributeStore->WriteAttributesToStore(grantedAttributes, PermanentAttributeSourceId::SOURCE_ID_REQUIREMENT);
}

} // namespace Pellory
