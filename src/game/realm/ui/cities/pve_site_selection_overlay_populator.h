#pragma once

#include "game/realm/ui/cities/site_selection_overlay_populator.h"

namespace Pellory {

/// The menu of a rival. Nothing in the city opens it, since rivals have a preview there.
class PveSiteSelectionOverlayPopulator final : public SiteSelectionOverlayPopulator {
public:
    static void Describe(Fields<PveSiteSelectionOverlayPopulator>& fields);

protected:
    void OnCheckoutClicked() override;
    void UpdateTargetName() override;
    void OnCauseDramaClicked() override;
    void OnGroupDramaClicked() override;

private:
    /// Nothing for a rival whom the tables lack.
    std::optional<ConflictType> GetConflictType() const;

    ViewLayerPair pveCheckoutViewLayerPair;
};

} // namespace Pellory
