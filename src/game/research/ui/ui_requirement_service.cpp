/*
 * Carries out what the player does with researches: starting, completing and speeding them up,
 * asking for help, and choosing which view to open for a requirement or a purchase. Each action
 * first looks up the current state in the stores, and either stops there, often by showing a view
 * that explains the obstacle, or sends a call through `RequirementAPI` or `TimerAPI`. Responses to
 * completions and video speedups all end in `HandleResearchResponsePacket`, which reveals rewards
 * and plays the sound. The view lookups open nothing themselves: they return parameters, or
 * nothing if there is no view to open.
 */
#include "game/research/ui/ui_requirement_service.h"

#include "game/common/attributes/pellory_attribute_groups.h"
#include "game/common/pellory_view_constants.h"
#include "game/common/player_facing_errors.h"
#include "game/common/timers/timer_api.h"
#include "game/common/timers/timer_tracking_controller.h"
#include "game/common/toasts/pellory_toast_manager.h"
#include "game/common/ui/confirmation_popup_controller.h"
#include "game/common/ui/prerequisites/ui_prerequisite_service.h"
#include "game/common/ui/rewards/reward_burst_controller.h"
#include "game/common/ui/ui_unfolding_service.h"
#include "game/common/ui/view_presentor_utility.h"
#include "game/common/unfolding/unfolding_service.h"
#include "game/core/api/calls_in_flight.h"
#include "game/core/audio/audio_controller.h"
#include "game/home/model/city_service.h"
#include "game/home/records/building.h"
#include "game/home/ui/ui_home_service.h"
#include "game/inventory/ui/ui_inventory_service.h"
#include "game/research/model/requirement_api.h"
#include "game/research/model/requirement_extension.h"
#include "game/research/model/requirement_store.h"
#include "game/research/model/requirement_tech_tree_utils.h"
#include "game/research/model/requirement_user_data_utils.h"
#include "game/research/model/user_requirement_extension.h"
#include "game/store/ui/ui_store_service.h"
#include "runtime/format.h"

namespace Pellory {
namespace {

// The ids of researches whose completion with points still awaits an answer. It lives at file
// level, so the guard holds no matter which view the tap came from.
CallsInFlight speedupCalls;

// Returns null if no research with this id is under way. The callers take that as having nothing
// to do and send no call.
Ref<Research> OngoingResearch(int researchId) {
    return RequirementStore::Instance().researches.Get(researchId);
}

Ref<AbstractTimerTracker> TrackerOf(int researchId) {
    return TimerTrackingController::Instance().GetTracker(TimerType::RESEARCH, researchId);
}

ListRef UpgradeViewParams(int researchId) {
    return ViewLayerPairExtension::ToViewParams(PelloryViewConstants::Instance().viewResearchTierupPopup, {researchId});
}

// Builds the success callback for calls that can finish a research. It holds its own copy of the
// handle, because the response arrives after the caller's reference may have gone. A null response
// is ignored.
RequirementAPI::Success RevealRewardsFrom(const Handle<SceneNode>& rewardOrigin) {
    return [rewardOrigin](const Ref<ResearchResponsePacket>& response) {
        if (response)
            UIRequirementService::HandleResearchResponsePacket(*response, rewardOrigin);
    };
}

// Returns true if a view was displayed, in which case the caller must stop. The `||` checks the
// category only once the level's own prerequisites are met, so one attempt doesn't display both
// views. `level` must exist in `requirement.levels`, because its entry is dereferenced. For level
// 1 the view names just the research, and for level 3 it puts "Lv 3" before the name.
bool DisplayViewIfLocked(const Requirement& requirement, int level) {
    const Ref<RequirementCategory> category = RequirementExtension::GetCategory(requirement);
    const std::string levelName = level == 1 ? requirement.name : Format("Lv {0} {1}", level, requirement.name);
    return UIPrerequisiteService::DisplayViewIfUnmet(requirement.levels.At(level)->prerequisites, levelName) ||
           (category && UIPrerequisiteService::DisplayViewIfUnmet(category->prerequisites, category->name));
}

// Tries three ways in order of how directly they free or add a slot. `title` and `message` are
// only used by the last one, the popup.
void OfferWayToFreeSlot(const std::string& title, const std::string& message) {
    const Ref<Research> soonestResearch = RequirementUserDataUtils::GetShortestOngoingResearch();
    // Captures the research by value, because the popup can run this long after the function has
    // returned. Without an ongoing research it does nothing.
    const auto openSoonestResearch = [soonestResearch] {
        if (soonestResearch)
            ViewPresentorUtility::PresentView(UpgradeViewParams(soonestResearch->researchId));
    };
    // If the time of the research that ends first is already over, opens this research. The player can complete it
    // there, which frees its slot.
    if (const auto timer = soonestResearch ? TrackerOf(soonestResearch->researchId) : nullptr;
        timer && timer->IsReadyToComplete())
        return openSoonestResearch();
    // If the player can buy another research slot, offers it.
    if (RequirementUserDataUtils::AreExtraResearchSlotProductsAvailable()) {
        return ViewPresentorUtility::PresentView(UIRequirementService::GetBuyAttributeGroupViewParams(
            PelloryAttributeGroups::RESEARCH_SLOTS, PelloryViewConstants::Instance().viewSecondResearchPurchasePopup));
    }
    ConfirmationPopupController::Instance().Show(title, message, openSoonestResearch, LocalizedString("Go there"),
                                                 LocalizedString("Later"));
}

} // namespace

// The checks run from the most basic obstacle to the costs, and the first that fails ends the
// attempt with its own message or view. In that case neither callback runs, so a caller must not
// wait for one of them to restore its state.
void UIRequirementService::StartResearch(int researchId, const std::string& outOfSlotsPopupTitle,
                                         const std::string& outOfSlotsOneOngoingResearchErrorMessage,
                                         const std::string& outOfSlotsMultipleOngoingResearchErrorMessage,
                                         Completion<> successCallback, RemoteFailureCallback<> failureCallback) {
    const Ref<Requirement> requirement = RequirementTechTreeUtils::GetRequirement(researchId);
    if (!requirement)
        return ShowErrorMessageToPlayer(LocalizedString("This research is no longer available."));

    const Ref<UserRequirement> userRequirement = RequirementUserDataUtils::GetUserRequirementSafe(researchId);
    const Ref<RequirementLevel> nextLevel = UserRequirementExtension::GetNextRequirementLevel(*userRequirement);
    if (!nextLevel) {
        return PelloryToastManager::Instance().ShowToastToPlayer(ToastType::ResearchError,
                                                                 LocalizedString("You are already at max level!"));
    }
    // The level to start is one above the player's: at level 2, the prerequisites of level 3 are
    // checked here, and the call below asks for level 3. The check for `nextLevel` has to come
    // first, since there may be no such level.
    if (DisplayViewIfLocked(*requirement, userRequirement->level + 1))
        return;
    if (!RequirementUserDataUtils::IsResearchSlotAvailable()) {
        // With one ongoing research the first message is chosen, and with two or more the second.
        return OfferWayToFreeSlot(outOfSlotsPopupTitle, RequirementStore::Instance().researches.Count() < 2
                                                            ? outOfSlotsOneOngoingResearchErrorMessage
                                                            : outOfSlotsMultipleOngoingResearchErrorMessage);
    }
    // Costs come last, so the player is only asked to obtain what is lacking once the research is
    // unlocked and a slot is free.
    if (UIInventoryService::DisplayViewIfCostsUnmet(RequirementLevelExtension::GetCostsAsRewardList(*nextLevel)))
        return;

    // The call takes resources and items as separate arguments, so the costs are looked up by
    // reward type.
    const auto costs = RequirementLevelExtension::GetCostsAsRewardDict(*nextLevel);
    const auto onStarted = [successCallback](const Value&) {
        AudioController::Play("stinger.research.start");
        successCallback();
    };
    RequirementAPI::StartResearch(researchId, userRequirement->level + 1, costs.Get(RewardType::RESOURCE), /*points=*/0,
                                  costs.Get(RewardType::ITEM), onStarted,
                                  GetPlayerFacingFailureCallback(std::move(failureCallback)), /*retry=*/true);
}

// If the research isn't under way, nothing is sent and `failureCallback` doesn't run. The level
// sent is that of the ongoing research, not one derived from the player's current level.
void UIRequirementService::CompleteResearch(int researchId, const Handle<SceneNode>& rewardOrigin,
                                            RemoteFailureCallback<> failureCallback) {
    if (const Ref<Research> research = OngoingResearch(researchId)) {
        RequirementAPI::CompleteResearch(researchId, research->level, RevealRewardsFrom(rewardOrigin),
                                         GetPlayerFacingFailureCallback(std::move(failureCallback)), /*retry=*/true);
    }
}

void UIRequirementService::CompleteResearchWithPoints(int researchId, const Handle<SceneNode>& rewardOrigin) {
    const Ref<Research> research = OngoingResearch(researchId);
    // This check must precede `Begin`, which registers the id that it looks for.
    if (!research || speedupCalls.Contains(researchId))
        return;
    // Wraps the two callbacks, so that they also remove the research from `speedupCalls`. Until one of them runs, a
    // second tap doesn't repeat the call.
    const auto endCallAnd = speedupCalls.Begin(researchId);
    RequirementAPI::CompleteResearchWithPoints(researchId, research->level, endCallAnd(RevealRewardsFrom(rewardOrigin)),
                                               endCallAnd(GetPlayerFacingFailureCallback()), /*retry=*/true);
}

// Sends the timer's finish time along with the level. Unlike the other calls in this file, this
// one isn't retried.
void UIRequirementService::SpeedupResearchRewardedVideo(const std::string& videoTicketId, int researchId,
                                                        const Handle<SceneNode>& rewardOrigin) {
    if (const Ref<Research> research = OngoingResearch(researchId)) {
        RequirementAPI::SpeedupResearchRewardedVideo(
            videoTicketId, researchId, research->level, TrackerOf(researchId)->FinishTime(),
            RevealRewardsFrom(rewardOrigin), GetPlayerFacingFailureCallback(), /*retry=*/false);
    }
}

void UIRequirementService::RequestHelpForResearch(int researchId) {
    if (OngoingResearch(researchId))
        TimerAPI::RequestTimerHelps(TrackerOf(researchId), /*success=*/{}, GetPlayerFacingFailureCallback(),
                                    /*retry=*/true);
}

// Rewards and sound are decided independently. Without a `rewardOrigin` no rewards are revealed,
// but the sound still plays if the response contains user requirements.
void UIRequirementService::HandleResearchResponsePacket(const ResearchResponsePacket& response,
                                                        const Handle<SceneNode>& rewardOrigin) {
    if (rewardOrigin && !response.rewards.empty())
        BurstRewardRevealUtility::RevealRewards(response.rewards, rewardOrigin);
    if (!response.userRequirements.IsEmpty())
        AudioController::Play("stinger.research.complete");
}

// Returns nothing for an unknown id, for other requirement types, and for a building that has no
// land.
std::optional<ListRef> UIRequirementService::GetViewParamsForRequirement(int requirementId) {
    // Each of the returned lists begins with the address and the layer of the view that it opens.
    const Ref<Requirement> requirement = RequirementTechTreeUtils::GetRequirement(requirementId);
    if (requirement && requirement->type == RequirementType::RESEARCH) {
        // Until the research feature is unfolded, the player gets the view about its prerequisites
        // instead of the research itself.
        if (!UnfoldingService::IsUnfolded(UnfoldingStep::RESEARCH))
            return UIUnfoldingService::GetUnfoldingPrereqViewParams(UnfoldingStep::RESEARCH);
        return UpgradeViewParams(requirementId);
    }
    if (requirement && requirement->type == RequirementType::BUILDING) {
        const Ref<Building> building = CityService::GetBuildingForRequirementId(requirementId);
        if (const std::optional<int> landId =
                building ? CityService::GetLandIdForBuildingId(building->id) : std::nullopt)
            return UIHomeService::GetViewParamsForLandId(*landId);
    }
    return std::nullopt;
}

// The number of matching products decides the result: none gives nothing, one leads straight to
// that product's contents, and two or more lead to `chooser`.
std::optional<ListRef> UIRequirementService::GetBuyAttributeGroupViewParams(const std::string& attributeGroup,
                                                                            const ViewLayerPair& chooser,
                                                                            const DictionaryRef& attributeContext) {
    const auto products = StoreService::GetProductsGrantingAttributeGroup(attributeGroup, attributeContext);
    if (products.empty())
        return std::nullopt;
    if (products.size() > 1)
        return ViewLayerPairExtension::ToViewParams(chooser, {attributeGroup});
    // The adapter is null if the app store hasn't listed the product yet.
    const auto adapter = StoreService::GetViewAdapterForProduct(products[0]->productId);
    return adapter ? std::optional(UIStoreService::GetProductContentsViewParams(adapter, /*fadeInBuyButton=*/false))
                   : std::nullopt;
}

} // namespace Pellory
