#pragma once

#include "game/research/model/research_from_attribute_utils.h"

namespace Pellory {

struct AbstractProductDetails;

/// How many marches the player may have out at once, and how to get more. Raids share the same slots.
class RealmAttributeUtils {
public:
    static float GetMaxMarchSlotsCount();

    /// The first research that adds a slot.
    static std::optional<RequirementAttributeProcessed> GetResearchForMarchSlot();
    static bool AreMarchSlotsResearchable();

    static bool IsExtraMarchSlotUnlocked();
    static bool AreExtraMarchSlotProductsAvailable();
    static bool IsUserSubscribedToExtraMarchSlot();
    /// False only for a product that grants the extra slot, once the player has it.
    static bool ShouldShowExtraMarchSlotProduct(const AbstractProductDetails& productDetails);
};

} // namespace Pellory
