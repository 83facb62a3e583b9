/*
 * Combines the player's attributes with research and store data to tell how many marches they can
 * have and how to get more. Regular slots and the extra slot are separate attribute groups:
 * research is looked up for the first, products and subscriptions for the second.
 */
#include "game/realm/model/realm_attribute_utils.h"

#include "game/common/attributes/attribute_service.h"
#include "game/store/model/catalogue/store_service.h"

namespace Pellory {
namespace {

constexpr const char* marchSlotGroup = PelloryAttributeGroups::CONCURRENT_MARCH_SLOTS;
constexpr const char* extraMarchSlotGroup = PelloryAttributeGroups::EXTRA_CONCURRENT_MARCH_SLOTS;

} // namespace

float RealmAttributeUtils::GetMaxMarchSlotsCount() {
    return AttributeService::Query(marchSlotGroup);
}

std::optional<RequirementAttributeProcessed> RealmAttributeUtils::GetResearchForMarchSlot() {
    return ResearchFromAttributeUtils::GetFirstResearchForAttributeGroup(marchSlotGroup);
}

bool RealmAttributeUtils::AreMarchSlotsResearchable() {
    return GetResearchForMarchSlot().has_value();
}

bool RealmAttributeUtils::IsExtraMarchSlotUnlocked() {
    // The query returns a number, and anything below 1 counts as locked.
    return AttributeService::Query(extraMarchSlotGroup) >= 1;
}

bool RealmAttributeUtils::AreExtraMarchSlotProductsAvailable() {
    // The store is only searched while the slot is locked.
    return !IsExtraMarchSlotUnlocked() && !StoreService::GetProductsGrantingAttributeGroup(extraMarchSlotGroup).empty();
}

bool RealmAttributeUtils::IsUserSubscribedToExtraMarchSlot() {
    return StoreService::HasSubscriptionGrantingAttributeGroup(extraMarchSlotGroup);
}

bool RealmAttributeUtils::ShouldShowExtraMarchSlotProduct(const AbstractProductDetails& productDetails) {
    // Products that don't grant the extra slot pass in either case.
    return !IsExtraMarchSlotUnlocked() ||
           !StoreService::DoesProductGrantAttributeGroup(productDetails, extraMarchSlotGroup);
}

} // namespace Pellory
