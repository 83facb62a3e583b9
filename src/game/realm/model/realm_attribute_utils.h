#pragma once

#include "game/research/model/research_from_attribute_utils.h"

namespace Pellory {

struct AbstractProductDetails;

/// Tells how many march slots the player has, and how they can get more. Each march takes one slot.
class RealmAttributeUtils {
public:
    static float GetMaxMarchSlotsCount();

    /// Returns a research that would add a march slot, or null if there is none. Prefers a research whose prerequisites
    /// are met and that the player can afford.
    static std::optional<RequirementAttributeProcessed> GetResearchForMarchSlot();
    static bool AreMarchSlotsResearchable();

    static bool IsExtraMarchSlotUnlocked();
    static bool AreExtraMarchSlotProductsAvailable();
    static bool IsUserSubscribedToExtraMarchSlot();
    /// Whether to offer the product to the player. False if it grants the extra march slot and the player already has
    /// this slot.
    static bool ShouldShowExtraMarchSlotProduct(const AbstractProductDetails& productDetails);
};

} // namespace Pellory
