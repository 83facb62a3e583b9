/*
 * Fills the main research view and handles its buttons. `OnDataUpdate` rebuilds the whole list on
 * each change of the watched data: the offer of a slot, the slot cells, then the categories. The
 * cells carry their ids as callback parameters, which the click handlers receive. Completing a
 * research takes longer, because an animation plays first. Until it ends, the id waits in
 * `pendingCompletionIds`, which `OnCompleteClicked`, `WaitToCompleteResearch` and
 * `StopRuntimePopulating` share so that one tap leads to one call.
 */
#include "engine/data/type_registry.h"
#include "foundation/localization/localized_string.h"
#include "game/common/attributes/pellory_attribute_groups.h"
#include "game/common/pellory_view_constants.h"
#include "game/common/timers/abstract_timer_tracker.h"
#include "game/common/ui/animations/cell_animations.h"
#include "game/common/ui/cell_list.h"
#include "game/common/ui/view_presentor_utility.h"
#include "game/common/ui/view_widget_populator.h"
#include "game/heroes/model/hero_store.h"
#include "game/inventory/model/player_balances.h"
#include "game/research/model/requirement_store.h"
#include "game/research/model/requirement_tech_tree_utils.h"
#include "game/research/model/requirement_user_data_utils.h"
#include "game/research/ui/research_widget_data_factory.h"
#include "game/research/ui/ui_requirement_service.h"
#include "game/store/model/catalogue/store_store.h"
#include "runtime/fields.h"
#include "runtime/hash_set.h"
#include "runtime/sort.h"
#include "ui/views/view_layer_pair.h"
#include "ui/views/view_manager.h"

namespace Pellory {
namespace {

/// The main view of research. It shows the running researches, suggestions for further researches, and the categories.
class ResearchListPopulator : public ViewWidgetPopulator {
public:
    static void Describe(Fields<ResearchListPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void StartRuntimePopulating() override;
    void StopRuntimePopulating() override;

private:
    void OnDataUpdate();
    /// Adds a cell for each running research, and suggests researches for the free slots.
    void AddSlotCells(const CellList& cells) const;
    void AddCategoryCells(const CellList& cells) const;

    void OnResearchCategoryClick(int category);
    void OnResearchUpgradeClick(int researchId);
    void OnSpeedupButtonClick(int researchId, const Handle<SceneNode>& rewardOrigin);
    void OnCompleteClicked(int researchId, const Handle<ResearchCellAnimationBehaviour>& animation,
                           const Handle<SceneNode>& rewardOrigin);
    void OnRequestHelpClicked(int researchId);
    void OnBuyClicked();
    // Takes its handles by value, because the routine goes on after its caller has returned.
    // References to the caller's arguments could be dangling after the first `co_await`.
    Routine WaitToCompleteResearch(int researchId, Handle<ResearchCellAnimationBehaviour> animation,
                                   Handle<SceneNode> rewardOrigin);

    LocalizedString pageTitle;
    std::string recommendedCellIdentifier = "recommended";
    std::string ongoingCellIdentifier = "ongoing";
    std::string categoryCellIdentifier = "category";
    std::string buySecondResearchSlotCellIdentifier = "buy_slot";
    ViewLayerPair researchDetailsPair;

    /// The ids of the researches whose cells are playing their final animation. When it ends, this view sends the call
    /// that completes the research.
    HashSet<int> pendingCompletionIds;
};

using UserData = RequirementUserDataUtils;

// Builds the part that running and recommended researches have in common. `AddSlotCells` adds the
// parameters that only a running research needs.
DictionaryRef CreateSlotCell(const Ref<Requirement>& requirement) {
    const DictionaryRef cell = ResearchWidgetDataFactory::PopulateResearch(/*data=*/{}, *requirement);
    cell["data_identifier"] = Format("research {0}", requirement->id);
    cell["on_tierup_params"] = ListRef{requirement->id};
    // `ShowExtraSlotExpiry` can replace these two values, because an extra slot can expire.
    cell["slot_has_timer"] = false;
    // A null tracker still yields timer data, so the key is present in each slot cell.
    cell["slot_timer"] = TimerWidgetPopulator::PopulateWidgetData(Ref<AbstractTimerTracker>());
    cell["node"] = ResearchWidgetDataFactory::PopulateResearchNode(requirement); // The present cells don't read this.
    return cell;
}

// Changes the cell only if the player has the extra slot and owes it to something other than a
// subscription. Otherwise the values from `CreateSlotCell` stay.
void ShowExtraSlotExpiry(const DictionaryRef& cell) {
    // The timer shows when a perk expires. With a subscription, the player has the slot even without a perk.
    if (!UserData::IsExtraResearchSlotUnlocked() || UserData::IsUserSubscribedToExtraResearchSlot())
        return;
    const Ref<AbstractTimerTracker> expiry =
        UserData::GetAttributeGroupRequirementExpiryTimerTracker(PelloryAttributeGroups::EXTRA_RESEARCH_SLOTS);
    // The timer is null if the player has no perk that grants the extra slot.
    cell["slot_has_timer"] = expiry != nullptr;
    // Runs for a null `expiry` too, which gives the same timer data as in `CreateSlotCell`.
    cell["slot_timer"] = TimerWidgetPopulator::PopulateWidgetData(expiry);
}

} // namespace

void ResearchListPopulator::Describe(Fields<ResearchListPopulator>& fields) {
    using Self = ResearchListPopulator;
    fields.Inherit<ViewWidgetPopulator>()
        .Add("title", &Self::pageTitle)
        .Add("recommendedCell", &Self::recommendedCellIdentifier)
        .Add("ongoingCell", &Self::ongoingCellIdentifier)
        .Add("categoryCell", &Self::categoryCellIdentifier)
        .Add("buySlotCell", &Self::buySecondResearchSlotCellIdentifier)
        .Add("categoryView", &Self::researchDetailsPair);
}

void ResearchListPopulator::RuntimeInitialize() {
    using Self = ResearchListPopulator;
    widgetData["page_title"] = pageTitle.ToString();
    // A cell holds the arguments for a callback under the callback's name followed by "_params",
    // such as "on_detail_params". A callback that is renamed here must be renamed in the cells
    // too.
    AddCallback("on_detail", &Self::OnResearchCategoryClick);
    AddCallback("on_tierup", &Self::OnResearchUpgradeClick);
    AddCallback("on_speedup", &Self::OnSpeedupButtonClick);
    AddCallback("on_complete", &Self::OnCompleteClicked);
    AddCallback("on_request_help", &Self::OnRequestHelpClicked);
    AddCallback("on_buy", &Self::OnBuyClicked);
}

void ResearchListPopulator::StartRuntimePopulating() {
    RequirementStore& requirementStore = RequirementStore::Instance();
    StoreStore& shopStore = StoreStore::Instance();
    // Fills the view at once and again after each change. The store's products are watched because
    // the cell that offers a further slot depends on whether such products are available.
    CallNowAndOnChange(&ResearchListPopulator::OnDataUpdate, requirementStore.researches,
                       requirementStore.userRequirements, PlayerBalances, HeroStore::Instance().userHeroes,
                       shopStore.iapProductDetails, shopStore.localStoreProductDetails, shopStore.nativeProducts);
}

// Completes the researches whose final animation is still playing, because the routines that wait for the animations
// stop when the view is dismissed.
void ResearchListPopulator::StopRuntimePopulating() {
    // `std::exchange` empties the set before the first call is sent. If the set held 4 and 9, both
    // are completed here, and a routine that still runs for 4 no longer finds its id and sends
    // nothing. The reward has no origin, because the view is going away.
    for (const int researchId : std::exchange(pendingCompletionIds, {}))
        UIRequirementService::CompleteResearch(researchId, /*rewardOrigin=*/nullptr);
}

void ResearchListPopulator::OnDataUpdate() {
    // The order of the calls below is the order of the cells: the offer, the slots, the
    // categories.
    const CellList cells;
    if (UserData::AreExtraResearchSlotProductsAvailable())
        cells.Add(buySecondResearchSlotCellIdentifier);
    AddSlotCells(cells);
    AddCategoryCells(cells);
    widgetData["content"] = cells;
}

void ResearchListPopulator::AddSlotCells(const CellList& cells) const {
    const std::vector<Ref<Research>> ongoingResearches = RequirementStore::Instance().researches.Values();
    std::optional<DictionaryRef> lastSlotCell;
    for (const Ref<Research>& research : ongoingResearches) {
        const Ref<Requirement> requirement = RequirementTechTreeUtils::GetRequirement(research->researchId);
        // A running research whose requirement isn't found gets no cell. It still takes up a slot,
        // because `freeSlots` is calculated from all running researches.
        if (!requirement)
            continue;
        // `Add` returns a reference to the cell in the list, so the values that are set afterwards
        // still reach the view.
        const DictionaryRef cell = cells.Add(ongoingCellIdentifier, CreateSlotCell(requirement));
        // All buttons of the cell pass the id of the research to their callbacks.
        for (const char* key : {"on_complete_params", "on_speedup_params", "on_request_help_params"})
            cell[key] = cell.Get("on_tierup_params");
        cell["navigation_link_params"] = DictionaryRef{{"research_id", ToText(requirement->id)}};
        lastSlotCell = cell;
    }

    // With 2 slots and 1 running research, there is 1 suggestion. The cast keeps the subtraction
    // signed: 1 slot and 2 running researches give -1, not a huge unsigned number.
    const int freeSlots = UserData::GetResearchSlotCount() - static_cast<int>(ongoingResearches.size());
    // Suggestions come after the running researches, so the last suggestion, if there is one, is
    // the cell that shows the expiry of the extra slot.
    for (const Ref<Requirement>& requirement :
         RequirementTechTreeUtils::GetRecommendedRequirements(RequirementType::RESEARCH, freeSlots))
        lastSlotCell = cells.Add(recommendedCellIdentifier, CreateSlotCell(requirement));
    // The last cell stands for the extra slot, if the player has one.
    if (lastSlotCell)
        ShowExtraSlotExpiry(*lastSlotCell);
}

void ResearchListPopulator::AddCategoryCells(const CellList& cells) const {
    auto categories = RequirementTechTreeUtils::GetRequirementCategoriesByType(RequirementType::RESEARCH).Values();
    // `Values` gives the categories in no order that this view relies on, so they are sorted by
    // their own comparison.
    Sort(categories, [](const auto& a, const auto& b) { return a->CompareTo(*b); });
    for (const Ref<RequirementCategory>& category : categories) {
        // Inactive categories are left out here, so they can't be opened from this list.
        if (!category->active)
            continue;
        const int categoryId = category->category;
        const DictionaryRef cell = cells.Add(
            categoryCellIdentifier, ResearchWidgetDataFactory::PopulateResearchCategory(/*data=*/{}, category));
        // The prefix keeps identifiers apart: a category and a research that both have the id 5
        // become "category 5" and "research 5".
        cell["data_identifier"] = Format("category {0}", categoryId);
        cell["on_detail_params"] = ListRef{categoryId};
        cell["navigation_link_params"] = DictionaryRef{{"category_id", ToText(categoryId)}};
    }
}

void ResearchListPopulator::OnResearchCategoryClick(int category) {
    ViewManager::Instance().PresentView(researchDetailsPair, {category});
}

void ResearchListPopulator::OnResearchUpgradeClick(int researchId) {
    ViewManager::Instance().PresentView(PelloryViewConstants::Instance().viewResearchTierupPopup, {researchId});
}

// Unlike `OnCompleteClicked`, this sends the request at once, without an animation or an entry in
// `pendingCompletionIds`.
void ResearchListPopulator::OnSpeedupButtonClick(int researchId, const Handle<SceneNode>& rewardOrigin) {
    UIRequirementService::CompleteResearchWithPoints(researchId, rewardOrigin);
}

void ResearchListPopulator::OnCompleteClicked(int researchId, const Handle<ResearchCellAnimationBehaviour>& animation,
                                              const Handle<SceneNode>& rewardOrigin) {
    // `Add` returns false if the id is already in the set. A second tap on research 12 during its
    // animation therefore starts no second routine, which would otherwise complete it twice.
    const bool isFirstTap = pendingCompletionIds.Add(researchId);
    if (isFirstTap)
        StartRoutine(WaitToCompleteResearch(researchId, animation, rewardOrigin));
}

void ResearchListPopulator::OnRequestHelpClicked(int researchId) {
    UIRequirementService::RequestHelpForResearch(researchId);
}

// Reached from the cell that `OnDataUpdate` adds while products for a further slot are available.
void ResearchListPopulator::OnBuyClicked() {
    ViewPresentorUtility::PresentView(UIRequirementService::GetBuyAttributeGroupViewParams(
        PelloryAttributeGroups::EXTRA_RESEARCH_SLOTS,
        PelloryViewConstants::Instance().viewSecondResearchPurchasePopup));
}

// Plays the final animation, waits for it to end, and then completes the research, unless that has
// been done in the meantime. Without an animation it goes straight to the completion.
Routine ResearchListPopulator::WaitToCompleteResearch(int researchId, Handle<ResearchCellAnimationBehaviour> animation,
                                                      Handle<SceneNode> rewardOrigin) {
    if (animation)
        animation->PlayFinishOnGoingAnimation();
    // The handle is tested again in each frame, so the wait also ends if the animation object goes
    // away while it plays.
    while (animation && animation->IsPlaying())
        co_await NextFrame();

    // If another view has covered this one during the animation, `StopRuntimePopulating` has already sent the call that
    // completes the research.
    const bool isStillPending = pendingCompletionIds.Remove(researchId);
    // The id is removed before the call is sent. `StopRuntimePopulating` can then no longer send
    // the same call, and after a failure a new tap is accepted as a first one.
    if (!isStillPending)
        co_return;
    // Captures the handle by value, because the failure can arrive after this routine has ended.
    // The animation is tested again, since the cell may be gone by then. The reset undoes the
    // final animation, as the research hasn't been completed.
    const auto onFailure = [animation](const auto&...) {
        if (animation)
            animation->ResetOnGoingAnimation();
    };
    UIRequirementService::CompleteResearch(researchId, rewardOrigin, onFailure);
}

// Adds the type through a function that is given the registry, which lets the class stay in the
// unnamed namespace of this file.
const Registration researchListPopulator([](TypeRegistry& types) { types.Add<ResearchListPopulator>(); });

} // namespace Pellory
