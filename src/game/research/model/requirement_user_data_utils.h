#pragma once

#include "game/research/records/requirement.h"
#include "game/research/records/user_requirement.h"

namespace Pellory {

class AbstractTimerTracker;
struct AbstractProductDetails;

/// Queries about the player's research slots and progress.
class RequirementUserDataUtils {
public:
    static constexpr int MAX_RESEARCHES = 2;

    /// The player's record of the requirement. If there is none, a new record at level 0, which is not stored.
    static Ref<UserRequirement> GetUserRequirementSafe(int requirementId);

    static int GetResearchSlotCount();
    static bool IsResearchSlotAvailable();
    static bool IsExtraResearchSlotUnlocked();
    static bool AreExtraResearchSlotProductsAvailable();
    static bool IsUserSubscribedToExtraResearchSlot();
    /// Whether the shop should offer the product. Returns false if it grants a research slot while `MAX_RESEARCHES`
    /// researches are already running.
    static bool ShouldShowExtraResearchSlotProduct(const AbstractProductDetails& product);

    /// The running research that ends first, or null.
    static Ref<Research> GetShortestOngoingResearch();
    /// Returns the running research at this position in the order of the research ids. Null if `index` is out of range.
    static Ref<Research> GetOngoingResearchAtIndex(int index);

    /// Some requirements, such as perks, raise an attribute group for a limited time. Returns the expiry timer of the
    /// one that expires last. Null if there is none.
    static Ref<AbstractTimerTracker> GetAttributeGroupRequirementExpiryTimerTracker(const std::string& groupName);

    /// The number of requirements in the category whose highest level the player has reached. Includes those that have
    /// expired.
    static int GetRequirementCompletionCountForCategory(int category);
    static bool CompletedAllResearches();

    /// The number of requirements in the category whose next level the player can start and pay for now.
    static int GetActionableRequirementCountInCategory(int category);
    static bool ExistsActionableRequirement(RequirementType type);
};

} // namespace Pellory
