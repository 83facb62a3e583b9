/*
 * Fills the menu of a rival and opens the march selection for solo or group drama against it. The
 * base keeps `targetSite` up to date and calls `UpdateTargetName` after each accepted change. Both
 * drama clicks take the conflict type from the rival's table record and pass it on with their
 * intent.
 */
#include "engine/data/type_registry.h"
#include "game/common/attributes/attribute_service.h"
#include "game/realm/records/site.h"
#include "game/realm/records/world_pve.h"
#include "game/realm/ui/cities/site_selection_overlay_populator.h"
#include "runtime/fields.h"
#include "ui/views/view_manager.h"

namespace Pellory {
namespace {

/// The menu of a rival. The game doesn't open it, because `data/settings/site_config.xml` sets another view for rivals,
/// "Realm/PvePreview".
class PveSiteSelectionOverlayPopulator final : public SiteSelectionOverlayPopulator {
public:
    static void Describe(Fields<PveSiteSelectionOverlayPopulator>& fields);

protected:
    void OnCheckoutClicked() override;
    void UpdateTargetName() override;
    void OnCauseDramaClicked() override;
    void OnGroupDramaClicked() override;

private:
    /// Returns the rival's conflict type, or null if the tables lack the rival.
    std::optional<ConflictType> GetConflictType() const;

    ViewLayerPair pveCheckoutViewLayerPair;
};

} // namespace

void PveSiteSelectionOverlayPopulator::OnCheckoutClicked() {
    ViewManager::Instance().PresentView(pveCheckoutViewLayerPair, {targetSite});
}

void PveSiteSelectionOverlayPopulator::UpdateTargetName() {
    const Ref<WorldPve> pve = targetSite->Pve();
    // Falls back to the site's own display name if the tables have no record of the rival.
    widgetData["PlayerName"] = pve ? pve->name : targetSite->DisplayName();
}

std::optional<ConflictType> PveSiteSelectionOverlayPopulator::GetConflictType() const {
    // Checks the site too, because a preview has none and the drama clicks still call this there.
    const Ref<WorldPve> pve = targetSite ? targetSite->Pve() : nullptr;
    return pve ? std::optional(pve->conflictType) : std::nullopt;
}

void PveSiteSelectionOverlayPopulator::OnCauseDramaClicked() {
    // An empty conflict type is passed on as it is, so the selection opens even without a record.
    PresentMarchSelection(GetConflictType(), Intent::SOLO_PVE);
}

void PveSiteSelectionOverlayPopulator::OnGroupDramaClicked() {
    // A preview skips the unlock check and goes straight to the selection.
    if (useDesignerData || AttributeService::IsPveRallyUnlocked())
        PresentMarchSelection(GetConflictType(), Intent::RALLY_PVE);
    else
        ShowRallyLockedAlert();
}

void PveSiteSelectionOverlayPopulator::Describe(Fields<PveSiteSelectionOverlayPopulator>& fields) {
    fields.Inherit<SiteSelectionOverlayPopulator>().Add("pveCheckout",
                                                        &PveSiteSelectionOverlayPopulator::pveCheckoutViewLayerPair);
}

const Registration pveSiteSelectionOverlayPopulator([](TypeRegistry& types) {
    types.Add<PveSiteSelectionOverlayPopulator>();
});

} // namespace Pellory
