#include "game/realm/ui/cities/pve_site_selection_overlay_populator.h"

#include "game/common/attributes/attribute_service.h"
#include "game/realm/records/site.h"
#include "game/realm/records/world_pve.h"
#include "runtime/fields.h"
#include "ui/views/view_manager.h"

namespace Pellory {

void PveSiteSelectionOverlayPopulator::OnCheckoutClicked() {
    ViewManager::Instance().PresentView(pveCheckoutViewLayerPair, {targetSite});
}

void PveSiteSelectionOverlayPopulator::UpdateTargetName() {
    const Ref<WorldPve> pve = targetSite->Pve();
    widgetData["PlayerName"] = pve ? pve->name : targetSite->DisplayName();
}

std::optional<ConflictType> PveSiteSelectionOverlayPopulator::GetConflictType() const {
    const Ref<WorldPve> pve = targetSite ? targetSite->Pve() : nullptr;
    return pve ? std::optional(pve->conflictType) : std::nullopt;
}

void PveSiteSelectionOverlayPopulator::OnCauseDramaClicked() {
    PresentMarchSelection(GetConflictType(), Intent::SOLO_PVE);
}

void PveSiteSelectionOverlayPopulator::OnGroupDramaClicked() {
    if (useDesignerData || AttributeService::IsPveRallyUnlocked())
        PresentMarchSelection(GetConflictType(), Intent::RALLY_PVE);
    else
        ShowRallyLockedAlert();
}

void PveSiteSelectionOverlayPopulator::Describe(Fields<PveSiteSelectionOverlayPopulator>& fields) {
    fields.Inherit<SiteSelectionOverlayPopulator>().Add("pveCheckout",
                                                        &PveSiteSelectionOverlayPopulator::pveCheckoutViewLayerPair);
}

} // namespace Pellory
