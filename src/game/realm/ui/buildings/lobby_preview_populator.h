#pragma once

#include "game/realm/ui/march/site_preview_populator.h"

namespace Pellory {

/// Who waits in a building's lobby, where the player may keep one hero. Inside the building its arguments go on with
/// the interior type and the zone.
class LobbyPreviewPopulator final : public SitePreviewPopulator {
public:
    static void Describe(Fields<LobbyPreviewPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ValueList& args) override;
    void Refill() override;

private:
    void MarchToLobby();

    ViewLayerPair visitorListViewLayerPair;
    int maxVisitorsDisplayed = 7;

    std::optional<int> interiorType;
    std::optional<int> zone;
    bool canMarch = true;
};

} // namespace Pellory
