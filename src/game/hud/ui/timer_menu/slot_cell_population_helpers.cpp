/*
 * Fills the timer menu's lines for the slots of constructions and researches. The base class
 * decides what a line shows: preferably a running timer, otherwise a link to start something, or
 * an offer to buy the second slot if the player lacks it. The subclasses supply what differs: the
 * slot counts and sale state, the running entry at an index, the view for starting another, and
 * the actions of the buttons.
 */
#include "game/hud/ui/timer_menu/slot_cell_population_helpers.h"

#include "game/common/attributes/pellory_attribute_groups.h"
#include "game/common/pellory_view_constants.h"
#include "game/common/records/unfolding.h"
#include "game/common/timers/abstract_timer_tracker.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/home/model/building_extension.h"
#include "game/home/model/city_service.h"
#include "game/home/model/city_store.h"
#include "game/home/records/building.h"
#include "game/home/ui/ui_home_service.h"
#include "game/research/model/requirement_extension.h"
#include "game/research/model/requirement_store.h"
#include "game/research/model/requirement_user_data_utils.h"
#include "game/research/ui/ui_requirement_service.h"
#include "game/store/model/catalogue/store_store.h"

namespace Pellory {
namespace {

const PelloryViewConstants& Views() {
    return PelloryViewConstants::Instance();
}

} // namespace

void BaseSlotTimerMenuCellPopulationHelper::Observe() {
    StoreStore& store = StoreStore::Instance();
    Watch(RequirementStore::Instance().userRequirements, store.iapProductDetails, store.localStoreProductDetails,
          store.nativeProducts);
}

bool BaseSlotTimerMenuCellPopulationHelper::Populate(TimerMenuCell& cell) {
    const bool isFirstSlot = slotNumber == 1;
    if (!isFirstSlot)
        return PopulateExtraSlot(cell);
    // The order matters: `ShowStartLink` overwrites `iconClickParams`, so it may only run when no
    // timer has set them.
    return ShowOngoing(cell, /*index=*/0) || ShowStartLink(cell);
}

// Returns whether the menu shows this line. An unused slot is hidden if nothing is left to start.
bool BaseSlotTimerMenuCellPopulationHelper::PopulateExtraSlot(TimerMenuCell& cell) {
    const SlotInfo slots = GetSlotInfo();
    const bool isOwned = slots.ownedCount >= slotNumber;
    // Only the highest owned slot can get an expiry timer. If the player owns 3 slots, the line
    // for slot 2 is active without one, while slot 3 gets one unless the player is subscribed.
    const bool isLastOwned = slots.ownedCount == slotNumber;
    cell.isSlotActive = isOwned;
    // A perk can grant the last slot for some time.
    if (isLastOwned && !slots.isSubscribed)
        cell.slotExpiryTimer =
            RequirementUserDataUtils::GetAttributeGroupRequirementExpiryTimerTracker(slots.attributeGroup);
    // Comes before any check of ownership, so a running timer is shown even if the player doesn't
    // own the slot. Indexes start from 0, so slot 2 looks for the entry at index 1.
    if (ShowOngoing(cell, /*index=*/slotNumber - 1))
        return true;
    // Also runs for a slot that the player doesn't own, to learn whether anything is left to
    // start. There is no point in selling a slot that would stay empty.
    const bool hasStartLink = ShowStartLink(cell);
    if (!hasStartLink)
        return false;
    if (isOwned)
        return true;
    // The menu only sells the second slot. The link to buy it replaces the link to start something.
    const bool canBuy = slots.isOnSale && slotNumber == 2;
    if (!canBuy)
        return false;
    cell.isSlotPurchasable = true;
    cell.title = cellProperties.buyTitle;
    cell.iconClickParams =
        UIRequirementService::GetBuyAttributeGroupViewParams(slots.attributeGroup, slots.purchaseView);
    // Without parameters for a purchase view, the line is hidden rather than shown with an icon
    // that leads nowhere.
    return cell.iconClickParams.has_value();
}

// Clears the link if there is nothing to start. Callers must then hide the line.
bool BaseSlotTimerMenuCellPopulationHelper::ShowStartLink(TimerMenuCell& cell) const {
    cell.iconClickParams = GetStartViewParams();
    return cell.iconClickParams.has_value();
}

ConstructionTimerMenuCellPopulationHelper::ConstructionTimerMenuCellPopulationHelper(int slotNumber,
                                                                                     CellProperties properties)
    : BaseSlotTimerMenuCellPopulationHelper(TimerType::CONSTRUCTION, slotNumber, std::move(properties)) {}

void ConstructionTimerMenuCellPopulationHelper::Observe() {
    BaseSlotTimerMenuCellPopulationHelper::Observe();
    Watch(CityStore::Instance().userConstructions);
}

// `purchaseView` is a reference, so it must refer to an object that outlives the returned struct,
// such as this member of the view constants, and not to a local copy.
auto ConstructionTimerMenuCellPopulationHelper::GetSlotInfo() const -> SlotInfo {
    return {.ownedCount = CityService::GetConstructionSlotCount(),
            .isOnSale = CityService::AreExtraConstructionSlotProductsAvailable(),
            .isSubscribed = CityService::IsUserSubscribedToExtraConstructionSlot(),
            .attributeGroup = PelloryAttributeGroups::EXTRA_CONSTRUCTION_SLOTS,
            .purchaseView = Views().viewSecondConstructionPurchasePopup};
}

bool ConstructionTimerMenuCellPopulationHelper::ShowOngoing(TimerMenuCell& cell, int index) {
    const Ref<Construction> construction = CityService::GetOngoingConstructionAtIndex(index);
    if (!construction)
        return false;
    const Ref<Building> building = ConstructionExtension::GetBuilding(*construction);
    // The land's id serves as the timer's id, and the button handlers below expect the same id. If
    // the building isn't found, the description is empty but the timer still shows.
    ShowTimer(cell, /*timerId=*/construction->landId,
              building ? BuildingExtension::GetName(*building, construction->level) : "");
    cell.iconClickParams = ViewLayerPairExtension::ToViewParams(Views().viewRoomUpgradePopup, {construction->landId});
    return true;
}

std::optional<ListRef> ConstructionTimerMenuCellPopulationHelper::GetStartViewParams() const {
    const std::vector<int64_t> landIds = CityService::GetLandIdsWhoseBuildingHasNextLevel();
    if (landIds.empty())
        return std::nullopt;
    // Opens the first land in the list: for ids 7 and 12, the view gets 7. The id is narrowed to
    // an int, so it must fit into one.
    return ViewLayerPairExtension::ToViewParams(Views().viewRoomUpgradePopup, {static_cast<int>(landIds.front())});
}

void ConstructionTimerMenuCellPopulationHelper::OnCompleteClicked(int landId) {
    UIHomeService::CompleteConstruction(landId);
}

void ConstructionTimerMenuCellPopulationHelper::OnRequestHelpClicked(int landId) {
    UIHomeService::RequestHelpForConstruction(landId);
}

// Unlike constructions, researches pass an unfolding step, so their lines deliver nothing until
// that feature is unlocked.
ResearchTimerMenuCellPopulationHelper::ResearchTimerMenuCellPopulationHelper(int slotNumber, CellProperties properties)
    : BaseSlotTimerMenuCellPopulationHelper(TimerType::RESEARCH, slotNumber, std::move(properties),
                                            UnfoldingStep::RESEARCH) {}

void ResearchTimerMenuCellPopulationHelper::Observe() {
    BaseSlotTimerMenuCellPopulationHelper::Observe();
    Watch(RequirementStore::Instance().researches);
}

auto ResearchTimerMenuCellPopulationHelper::GetSlotInfo() const -> SlotInfo {
    return {.ownedCount = RequirementUserDataUtils::GetResearchSlotCount(),
            .isOnSale = RequirementUserDataUtils::AreExtraResearchSlotProductsAvailable(),
            .isSubscribed = RequirementUserDataUtils::IsUserSubscribedToExtraResearchSlot(),
            .attributeGroup = PelloryAttributeGroups::EXTRA_RESEARCH_SLOTS,
            .purchaseView = Views().viewSecondResearchPurchasePopup};
}

bool ResearchTimerMenuCellPopulationHelper::ShowOngoing(TimerMenuCell& cell, int index) {
    const Ref<Research> research = RequirementUserDataUtils::GetOngoingResearchAtIndex(index);
    if (!research)
        return false;
    // The research's id is the key of its requirement and also the timer's id. If the table has no
    // such row, the timer runs with an empty description.
    const Ref<Requirement> requirement = TechTreeStore::Tables().requirements[research->researchId];
    ShowTimer(cell, research->researchId,
              requirement ? RequirementExtension::GetName(*requirement, research->level) : "");
    cell.iconClickParams =
        ViewLayerPairExtension::ToViewParams(Views().viewResearchTierupPopup, {research->researchId});
    return true;
}

// Opens the whole list instead of a particular research, so the view needs no id. The link is
// missing only once every research is completed, which also hides the line of an idle slot.
std::optional<ListRef> ResearchTimerMenuCellPopulationHelper::GetStartViewParams() const {
    if (RequirementUserDataUtils::CompletedAllResearches())
        return std::nullopt;
    return ViewLayerPairExtension::ToViewParams(Views().viewResearchListDialog);
}

void ResearchTimerMenuCellPopulationHelper::OnCompleteClicked(int researchId) {
    UIRequirementService::CompleteResearch(researchId, /*collectionTransform=*/nullptr);
}

// Receives the id that `ShowOngoing` gave to the timer.
void ResearchTimerMenuCellPopulationHelper::OnRequestHelpClicked(int researchId) {
    UIRequirementService::RequestHelpForResearch(researchId);
}

} // namespace Pellory
