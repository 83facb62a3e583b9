#pragma once

#include "game/common/ui/view_widget_populator.h"
#include "game/realm/records/realm_coordinate.h"

namespace Pellory {

/// Base of the screens about one report. They lead to where it happened.
class ReportDetailPopulator : public ViewWidgetPopulator {
protected:
    void RuntimeInitialize() override;
    void DesignerInitialize() override;

    virtual RealmCoordinate Place() const = 0;

    /// "Multisite" until the map answers; null for a place outside the buildings.
    void PopulateBuildingName(const char* key);

private:
    void GoToRealmLocation();
};

} // namespace Pellory
