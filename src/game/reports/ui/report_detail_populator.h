#pragma once

#include "game/common/ui/view_widget_populator.h"
#include "game/realm/records/realm_coordinate.h"

namespace Pellory {

/// Base of the screens that show one report. The player can go from there to the place in the city.
class ReportDetailPopulator : public ViewWidgetPopulator {
protected:
    void RuntimeInitialize() override;
    void DesignerInitialize() override;

    virtual RealmCoordinate Place() const = 0;

    /// Writes the name of the building in which the event took place into the widget data, under `key`. Until the map's
    /// files have been read, the name is "Multisite".
    void PopulateBuildingName(const char* key);

private:
    void GoToRealmLocation();
};

} // namespace Pellory
