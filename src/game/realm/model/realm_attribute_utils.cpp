#include "game/realm/model/realm_attribute_utils.h"

#include "game/common/attributes/attribute_service.h"
#include "game/research/model/requirement_tech_tree_utils.h"
#include "game/research/records/requirement.h"
#include "game/store/model/catalogue/store_service.h"

namespace Pellory {
namespace {

constexpr const char* slots = PelloryAttributeGroups::CONCURRENT_MARCH_SLOTS;
constexpr const char* extraSlots = PelloryAttributeGroups::EXTRA_CONCURRENT_MARCH_SLOTS;

} // namespace

float RealmAttributeUtils::GetMaxMarchSlotsCount() {
    return AttributeService::Query(slots);
}

std::optional<RequirementAttributeProcessed> RealmAttributeUtils::GetResearchForMarchSlot() {
    auto grants = ResearchFromAttributeUtils::GetProcessedRequirementsForAttributeGroup(slots);
    // What is only sold grants slots too.
    std::erase_if(grants, [](const RequirementAttributeProcessed& grant) {
        return RequirementTechTreeUtils::GetRequirement(grant.requirementId)->type != RequirementType::RESEARCH;
    });
    if (grants.empty())
        return std::nullopt;
    return std::ranges::max(grants, {}, [](const auto& grant) { return std::pair(grant.availability, -grant.depth); });
}

bool RealmAttributeUtils::AreMarchSlotsResearchable() {
    return GetResearchForMarchSlot().has_value();
}

bool RealmAttributeUtils::IsExtraMarchSlotUnlocked() {
    return AttributeService::Query(extraSlots) >= 1;
}

bool RealmAttributeUtils::AreExtraMarchSlotProductsAvailable() {
    return !IsExtraMarchSlotUnlocked() && !StoreService::GetProductsGrantingAttributeGroup(extraSlots).empty();
}

bool RealmAttributeUtils::IsUserSubscribedToExtraMarchSlot() {
    return StoreService::HasSubscriptionGrantingAttributeGroup(extraSlots);
}

bool RealmAttributeUtils::ShouldShowExtraMarchSlotProduct(const AbstractProductDetails& productDetails) {
    return !IsExtraMarchSlotUnlocked() || !StoreService::DoesProductGrantAttributeGroup(productDetails, extraSlots);
}

} // namespace Pellory
