#include "game/realm/ui/cities/site_selection_overlay_populator.h"

#include "foundation/localization/localized_string.h"
#include "game/common/ui/confirmation_popup_controller.h"
#include "game/realm/model/realm_store.h"
#include "game/realm/ui/march/march_selection_dialog_populator.h"
#include "runtime/fields.h"
#include "ui/views/view_manager.h"

namespace Pellory {

ListRef SiteSelectionOverlayPopulator::BuildArgs(const Ref<Site>& site, const Callback<>& onDismissed) {
    return {site, onDismissed};
}

void SiteSelectionOverlayPopulator::RuntimeInitialize() {
    AddCallback("checkout_btn", &SiteSelectionOverlayPopulator::OnCheckoutClicked);
}

void SiteSelectionOverlayPopulator::AddCallbacks() {
    AddCallback("cause_drama_btn", &SiteSelectionOverlayPopulator::OnCauseDramaClicked);
    AddCallback("group_drama_btn", &SiteSelectionOverlayPopulator::OnGroupDramaClicked);
}

void SiteSelectionOverlayPopulator::RuntimeSetup(const ListRef& args) {
    ReadArguments(args, targetSite, onDismissed);
}

void SiteSelectionOverlayPopulator::StartRuntimePopulating() {
    if (!targetSite)
        return DismissView();
    auto& sites = RealmStore::Instance().sites;
    observations.ObserveKey(sites, targetSite->Key(), {this, &SiteSelectionOverlayPopulator::OnSiteUpdate});
    // This fixed number is for other designs of the menu. The present ones don't show it.
    widgetData["player_social_credit_count"] = "300";
    // Fills the menu first with the record that it already has, because the store may no longer have the site, or may
    // have it with another owner.
    OnSiteUpdate(/*oldSite=*/nullptr, targetSite);
    if (const Ref<Site> currentSite = sites.Get(targetSite->Key()))
        OnSiteUpdate(/*oldSite=*/nullptr, currentSite);
}

void SiteSelectionOverlayPopulator::OnSiteUpdate(const Ref<Site>&, const Ref<Site>& newSite) {
    // The menu is about this owner, so it keeps showing the old record if somebody else takes the site.
    if (!newSite || newSite->ownerUserId != targetSite->ownerUserId)
        return;
    targetSite = newSite;
    UpdateTargetName();
    // Only an unused menu for rivals shows these three entries.
    widgetData["PlayerDefensePower"] = newSite->Size();
    widgetData["PlayerHomeLocation_X"] = newSite->x;
    widgetData["PlayerHomeLocation_Y"] = newSite->y;
    SetDirty();
}

void SiteSelectionOverlayPopulator::PresentMarchSelection(std::optional<ConflictType> conflictType,
                                                          Intent intent) const {
    ViewManager::Instance().PresentView(marchSelectionViewLayerPair,
                                        MarchSelectionDialogPopulator::BuildArgs(targetSite, conflictType, intent));
}

void SiteSelectionOverlayPopulator::ShowRallyLockedAlert() const {
    ConfirmationPopupController::Instance().Show(
        LocalizedString("Unlock Group Drama"),
        LocalizedString("You haven't unlocked Group Drama yet. Go to Pellory Academy to learn it!"),
        [researchList = researchListViewLayerPair] { ViewManager::Instance().PresentView(researchList); },
        LocalizedString("Go to Pellory Academy"), LocalizedString("Later"));
}

void SiteSelectionOverlayPopulator::Describe(Fields<SiteSelectionOverlayPopulator>& fields) {
    fields.Inherit<ViewWidgetPopulator>()
        .Add("marchSelection", &SiteSelectionOverlayPopulator::marchSelectionViewLayerPair)
        .Add("researchList", &SiteSelectionOverlayPopulator::researchListViewLayerPair);
}

} // namespace Pellory
