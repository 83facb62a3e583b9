#pragma once

#include "game/research/records/requirement.h"
#include "game/research/records/user_requirement.h"

namespace Pellory {

class AbstractTimerTracker;
struct AbstractProductDetails;

/// Questions about the player's research slots and progress.
class RequirementUserDataUtils {
public:
    static constexpr int MAX_RESEARCHES = 2;

    /// For one that the player has never raised, a record at level 0 that is not stored.
    static Ref<UserRequirement> GetUserRequirementSafe(int requirementId);

    static int GetResearchSlotCount();
    static bool IsResearchSlotAvailable();
    static bool IsExtraResearchSlotUnlocked();
    static bool AreExtraResearchSlotProductsAvailable();
    static bool IsUserSubscribedToExtraResearchSlot();
    /// False for a product that sells a research slot while both are in use.
    static bool ShouldShowExtraResearchSlotProduct(const AbstractProductDetails& product);

    /// The one that ends first, or null.
    static Ref<Research> GetShortestOngoingResearch();
    /// In the order of their ids; null outside them.
    static Ref<Research> GetOngoingResearchAtIndex(int index);

    /// The countdown of the held level that grants the group and expires last, or null.
    static Ref<AbstractTimerTracker> GetAttributeGroupRequirementExpiryTimerTracker(const std::string& groupName);

    /// How many are held at their highest level, expired or not.
    static int GetRequirementCompletionCountForCategory(int category);
    static bool CompletedAllResearches();

    /// Actionable is what the player could start and pay for now.
    static int GetActionableRequirementCountInCategory(int category);
    static bool ExistsActionableRequirement(RequirementType type);
};

} // namespace Pellory
