#include "game/realm/model/realm_attribute_utils.h"

#include "game/common/attributes/attribute_service.h"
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
    return ResearchFromAttributeUtils::GetFirstResearchForAttributeGroup(slots);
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
