/*
 * Decides which ways to another march slot the player can be offered, research, a purchase or
 * both, and writes matching button flags and a hint. The arguments are read first, then the
 * research is picked, and Populate combines that choice with the products on sale. The two button
 * callbacks lead on to the research view or to the list of marches.
 */
#include "game/realm/ui/march/insufficient_march_slot_populator.h"

#include "engine/data/type_registry.h"
#include "game/common/records/unfolding.h"
#include "game/common/ui/ui_unfolding_service.h"
#include "game/common/ui/view_presentor_utility.h"
#include "game/realm/model/realm_attribute_utils.h"
#include "game/realm/model/realm_service.h"
#include "runtime/fields.h"
#include "runtime/numeric.h"
#include "ui/views/view_manager.h"

namespace Pellory {

void InsufficientMarchSlotPopulator::AddCallbacks() {
    AddCallback("on_view_research", &InsufficientMarchSlotPopulator::OnViewResearch);
    AddCallback("on_view_marches", &InsufficientMarchSlotPopulator::OnViewMarches);
}

void InsufficientMarchSlotPopulator::RuntimeSetup(const ListRef& args) {
    // The base class gets the whole list first, and then the same list is read again here. The
    // order must match BuildArgs: the attribute group, a null and `isRaid` are skipped, and only
    // the fourth value is kept.
    PurchaseAttributeGroupPopulator::RuntimeSetup(args);
    // Ignores the argument `isRaid`, which is always false.
    ReadArguments(args, std::ignore, std::ignore, std::ignore, Optional(hideViewMarchesButton));
}

void InsufficientMarchSlotPopulator::StartRuntimePopulating() {
    // Must come before the call to the base class, because Populate reads this member.
    // OnViewResearch later opens the same research that the hint was based on.
    selectedResearch = RealmAttributeUtils::GetResearchForMarchSlot();
    PurchaseAttributeGroupPopulator::StartRuntimePopulating();
}

void InsufficientMarchSlotPopulator::Populate() {
    // The player can only have one extra slot at a time.
    StoreService::Products products;
    // With the extra slot unlocked, the list stays empty. That turns off the purchase flag and the
    // purchase hints, while research can still be offered.
    if (!RealmAttributeUtils::IsExtraMarchSlotUnlocked())
        products = GetProducts();
    const bool canResearch = selectedResearch.has_value(), canPurchase = !products.empty();
    // Uses "at least" and not "equal", because a march stays out when the extra slot it uses
    // expires. With three marches and two slots left, all slots count as taken.
    const bool areAllSlotsTaken =
        std::ssize(RealmService::GetMyMarches()) >= RoundToInt(RealmAttributeUtils::GetMaxMarchSlotsCount());
    widgetData["can_view_marches"] = !hideViewMarchesButton;
    widgetData["can_purchase_slot"] = canPurchase;
    widgetData["can_research_slot"] = canResearch;
    widgetData["hint_text"] = GetHintText(canResearch, canPurchase, areAllSlotsTaken);
    PopulateProducts(products);
}

std::string InsufficientMarchSlotPopulator::GetHintText(bool canResearch, bool canPurchase,
                                                        bool areAllSlotsTaken) const {
    // The list of marches can open this view while a slot is still free.
    if (canResearch && canPurchase)
        return areAllSlotsTaken ? moreMarchesNeededResearchOrBuyProductHint : researchOrBuyProductHint;
    if (canResearch)
        return areAllSlotsTaken ? moreMarchesNeededResearchHint : researchHint;
    if (canPurchase)
        return areAllSlotsTaken ? moreMarchesNeededBuyProductHint : buyProductHint;
    // Neither way is open, so there is nothing to suggest.
    return "";
}

void InsufficientMarchSlotPopulator::OnViewResearch() {
    // If this returns true, the button does nothing more and this view stays open.
    if (UIUnfoldingService::DisplayViewIfNotUnfolded(UnfoldingStep::RESEARCH))
        return;
    DismissView();
    // The id is -1 if no research was found.
    ViewManager::Instance().PresentView(researchUpgradeViewLayerPair,
                                        {selectedResearch ? selectedResearch->requirementId : -1});
}

void InsufficientMarchSlotPopulator::OnViewMarches() {
    // Unlike OnViewResearch, this doesn't dismiss the present view.
    ViewPresentorUtility::PresentViewInFront(marchOverlayViewLayerPair);
}

void InsufficientMarchSlotPopulator::Describe(Fields<InsufficientMarchSlotPopulator>& fields) {
    using Self = InsufficientMarchSlotPopulator;
    // `hideViewMarchesButton` and `selectedResearch` are left out, because they are set anew at
    // run time.
    fields.Inherit<PurchaseAttributeGroupPopulator>()
        .Add("research", &Self::researchUpgradeViewLayerPair)
        .Add("marches", &Self::marchOverlayViewLayerPair)
        .Add("moreMarchesNeededBuyProductHint", &Self::moreMarchesNeededBuyProductHint)
        .Add("moreMarchesNeededResearchHint", &Self::moreMarchesNeededResearchHint)
        .Add("moreMarchesNeededResearchOrBuyProductHint", &Self::moreMarchesNeededResearchOrBuyProductHint)
        .Add("buyProductHint", &Self::buyProductHint)
        .Add("researchHint", &Self::researchHint)
        .Add("researchOrBuyProductHint", &Self::researchOrBuyProductHint);
}

const Registration insufficientMarchSlotPopulator([](TypeRegistry& types) {
    types.Add<InsufficientMarchSlotPopulator>();
});

} // namespace Pellory
