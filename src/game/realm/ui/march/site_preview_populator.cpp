/*
 * Ties a preview to one site in the realm store. BuildArgs packs the site and the closing
 * callback, RuntimeSetup unpacks them, and StartRuntimePopulating swaps the site for the stored
 * record before it subscribes to changes. From then on, changes lead to Refill in the derived
 * class, while removal of the site leads to DismissView. Refill therefore finds a non-null
 * targetSite whenever it is called from here.
 */
#include "game/realm/ui/march/site_preview_populator.h"

#include "game/groups/model/group_store.h"
#include "game/realm/model/realm_store.h"
#include "game/realm/ui/march/march_selection_dialog_populator.h"
#include "game/research/model/requirement_store.h"
#include "runtime/fields.h"
#include "ui/views/view_manager.h"

namespace Pellory {

ListRef SitePreviewPopulator::BuildArgs(const Ref<Site>& site, const Callback<>& onDismissed) {
    // RuntimeSetup reads these by position, so both places must keep the same order.
    return {site, onDismissed};
}

void SitePreviewPopulator::RuntimeSetup(const ListRef& args) {
    ReadArguments(args, targetSite, onDismissed);
}

void SitePreviewPopulator::StartRuntimePopulating() {
    if (!targetSite)
        return DismissView();
    RealmStore& store = RealmStore::Instance();
    // Reads the site again, because it may have changed or disappeared while another screen covered this one.
    if (const Ref<Site> current = store.sites.Get(targetSite->Key()))
        targetSite = current;
    else
        return DismissView();
    observations.ObserveKey(store.sites, targetSite->Key(), {this, &SitePreviewPopulator::OnSiteUpdate});
    // Must come after targetSite is refreshed above, because the first Refill runs within this
    // call and reads it.
    CallNowAndOnChange(&SitePreviewPopulator::Refill, KeyIn(store.marchesByDestination, targetSite->Key()),
                       KeyIn(store.activitiesBySite, targetSite->Key()), RequirementStore::Instance().userRequirements,
                       GroupStore::Instance().groupInfo);
}

void SitePreviewPopulator::OnSiteUpdate(const Ref<Site>&, const Ref<Site>& newSite) {
    if (newSite) {
        // Replaced before Refill, which takes the site from this member.
        targetSite = newSite;
        SetDirty();
        Refill();
    } else {
        DismissView();
    }
}

void SitePreviewPopulator::PresentMarchSelection(std::optional<ConflictType> conflictType, Intent intent,
                                                 const Ref<March>& targetMarch) const {
    ViewManager::Instance().PresentView(marchSelectViewLayerPair, MarchSelectionDialogPopulator::BuildArgs(
                                                                      targetSite, conflictType, intent, targetMarch));
}

void SitePreviewPopulator::Describe(Fields<SitePreviewPopulator>& fields) {
    fields.Inherit<ViewWidgetPopulator>().Add("marchSelection", &SitePreviewPopulator::marchSelectViewLayerPair);
}

} // namespace Pellory
