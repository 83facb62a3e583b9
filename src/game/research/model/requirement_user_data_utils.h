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
    /// Returns false if the product sells a research slot while both slots are in use.
    static bool ShouldShowExtraResearchSlotProduct(const AbstractProductDetails& product);

    /// The running research that ends first, or null.
    static Ref<Research> GetShortestOngoingResearch();
    /// `index` refers to the running researches in the order of their ids. Null if it is out of range.
    static Ref<Research> GetOngoingResearchAtIndex(int index);

    /// Several requirements may grant the attribute group for a limited time. This returns the timer of the one that
    /// expires last, or null if there is none.
    static Ref<AbstractTimerTracker> GetAttributeGroupRequirementExpiryTimerTracker(const std::string& groupName);

    /// The number of requirements that the player holds at their highest level, including expired ones.
    static int GetRequirementCompletionCountForCategory(int category);
    static bool CompletedAllResearches();

    /// A requirement is actionable if the player can start and pay for its next level now.
    static int GetActionableRequirementCountInCategory(int category);
    static bool ExistsActionableRequirement(RequirementType type);
};

} // namespace Pellory
