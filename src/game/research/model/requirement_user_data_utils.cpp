/*
 * Combines the player's stored levels and running researches with the requirement tables, the
 * attributes and the shop to answer questions about slots, progress and what can be started.
 * Nothing is cached here: each call reads the stores again, so an answer holds only until they
 * change. The functions that look for actionable requirements check for a free slot first and then
 * test the requirements one by one.
 */
#include "game/research/model/requirement_user_data_utils.h"

#include "game/common/attributes/attribute_service.h"
#include "game/common/timers/timer_tracking_controller.h"
#include "game/research/model/requirement_extension.h"
#include "game/research/model/requirement_store.h"
#include "game/research/model/requirement_tech_tree_utils.h"
#include "game/research/model/research_from_attribute_utils.h"
#include "game/research/model/user_requirement_extension.h"
#include "game/store/model/catalogue/store_service.h"
#include "runtime/numeric.h"
#include "runtime/sort.h"

#include <algorithm>

namespace Pellory {
namespace {

// Takes an id so that it can be passed directly to the algorithms that run over `Keys()`. It
// includes the cost, unlike the check behind the recommended requirements.
bool IsActionable(int requirementId) {
    return UserRequirementExtension::CanStartUpgrade(*RequirementUserDataUtils::GetUserRequirementSafe(requirementId),
                                                     /*includeCost=*/true);
}

} // namespace

Ref<UserRequirement> RequirementUserDataUtils::GetUserRequirementSafe(int requirementId) {
    Ref<UserRequirement> userRequirement = RequirementStore::Instance().userRequirements.Get(requirementId);
    // If the player doesn't have the requirement yet, returns it at level 0.
    if (!userRequirement) {
        userRequirement = New<UserRequirement>();
        // The id is filled in so that code which gets only this record can still tell which
        // requirement it belongs to.
        userRequirement->requirementId = requirementId;
    }
    return userRequirement;
}

int RequirementUserDataUtils::GetResearchSlotCount() {
    // The query starts from one slot. A value beyond the range of int ends at the limit instead of
    // wrapping.
    return SaturatingCast<int>(AttributeService::Query(PelloryAttributeGroups::RESEARCH_SLOTS, /*baseValue=*/1));
}

bool RequirementUserDataUtils::IsResearchSlotAvailable() {
    // With 2 slots, one running research leaves a slot free and two don't. If the slot count drops
    // below the number running, the answer is still false.
    return RequirementStore::Instance().researches.Count() < GetResearchSlotCount();
}

bool RequirementUserDataUtils::IsExtraResearchSlotUnlocked() {
    return AttributeService::Query(PelloryAttributeGroups::EXTRA_RESEARCH_SLOTS) >= 1;
}

bool RequirementUserDataUtils::AreExtraResearchSlotProductsAvailable() {
    // The shop is searched last, and only if the extra slot is still locked and fewer than
    // `MAX_RESEARCHES` researches are running.
    return !IsExtraResearchSlotUnlocked() && RequirementStore::Instance().researches.Count() < MAX_RESEARCHES &&
           !StoreService::GetProductsGrantingAttributeGroup(PelloryAttributeGroups::EXTRA_RESEARCH_SLOTS).empty();
}

bool RequirementUserDataUtils::IsUserSubscribedToExtraResearchSlot() {
    return StoreService::HasSubscriptionGrantingAttributeGroup(PelloryAttributeGroups::EXTRA_RESEARCH_SLOTS);
}

bool RequirementUserDataUtils::ShouldShowExtraResearchSlotProduct(const AbstractProductDetails& product) {
    return RequirementStore::Instance().researches.Count() < MAX_RESEARCHES ||
           !StoreService::DoesProductGrantAttributeGroup(product, PelloryAttributeGroups::RESEARCH_SLOTS);
}

Ref<Research> RequirementUserDataUtils::GetShortestOngoingResearch() {
    const std::vector<Ref<Research>> runningResearches = RequirementStore::Instance().researches.Values();
    // `std::ranges::min` must not be called on an empty range, so that case is handled first.
    return runningResearches.empty() ? nullptr : std::ranges::min(runningResearches, {}, &Research::completionDate);
}

Ref<Research> RequirementUserDataUtils::GetOngoingResearchAtIndex(int index) {
    std::vector<Ref<Research>> runningResearches = RequirementStore::Instance().researches.Values();
    // Sorting by id makes a position independent of the dictionary's order, so the same index
    // gives the same research until one starts or ends.
    SortBy(runningResearches, &Research::researchId);
    // With two researches running, 0 and 1 are valid, while -1 and 2 give null.
    return 0 <= index && index < std::ssize(runningResearches) ? runningResearches[index] : nullptr;
}

Ref<AbstractTimerTracker>
RequirementUserDataUtils::GetAttributeGroupRequirementExpiryTimerTracker(const std::string& groupName) {
    const Ref<UserRequirement> lastExpiringRequirement =
        ResearchFromAttributeUtils::GetLastExpiringRequirementForAttributeGroup(groupName);
    // The expiry timer manager registers its trackers under the requirement id, so the lookup uses
    // the same id.
    return lastExpiringRequirement ? TimerTrackingController::Instance().GetTracker(
                                         TimerType::REQUIREMENT_EXPIRY, lastExpiringRequirement->requirementId)
                                   : nullptr;
}

int RequirementUserDataUtils::GetRequirementCompletionCountForCategory(int category) {
    int completedCount = 0;
    for (const auto& [id, requirement] : RequirementTechTreeUtils::GetRequirementsByCategory(category)) {
        const Ref<UserRequirement> userRequirement = RequirementStore::Instance().userRequirements.Get(id);
        // A requirement without a record doesn't count. With a highest level of 5, level 4 doesn't
        // count, but 5 does, and so would 6 if the table's maximum had been lowered.
        if (userRequirement && userRequirement->level >= requirement->maxLevel)
            ++completedCount;
    }
    return completedCount;
}

bool RequirementUserDataUtils::CompletedAllResearches() {
    const auto categories = RequirementTechTreeUtils::GetRequirementCategoriesByType(RequirementType::RESEARCH);
    return std::ranges::all_of(categories.Keys(), [](int category) {
        // Both sides use the same filter, so withdrawn requirements can't keep a category
        // incomplete. A category without active requirements passes as 0 == 0, and the result is
        // also true if there are no categories at all.
        return GetRequirementCompletionCountForCategory(category) ==
               RequirementTechTreeUtils::GetRequirementsByCategory(category).Count();
    });
}

int RequirementUserDataUtils::GetActionableRequirementCountInCategory(int category) {
    // While the category is locked or all slots are taken, the count is 0, however many
    // requirements the player could pay for.
    if (!RequirementCategoryExtension::PrerequisitesMet(RequirementTechTreeUtils::GetRequirementCategory(category)) ||
        !IsResearchSlotAvailable())
        return 0;
    const std::vector<int> ids = RequirementTechTreeUtils::GetRequirementsByCategory(category).Keys();
    return static_cast<int>(std::ranges::count_if(ids, IsActionable));
}

bool RequirementUserDataUtils::ExistsActionableRequirement(RequirementType type) {
    // Without a free slot the requirements aren't examined. Otherwise the search stops at the
    // first match, which makes this cheaper than counting.
    return IsResearchSlotAvailable() &&
           std::ranges::any_of(RequirementTechTreeUtils::GetRequirementsByType(type).Keys(), IsActionable);
}

} // namespace Pellory
