/*
 * Gives report views a building name and a jump to the map, both based on the `Place` of the
 * concrete report.
 */
#include "game/reports/ui/report_detail_populator.h"

#include "foundation/localization/localized_string.h"
#include "game/realm/model/realm_service.h"
#include "game/realm/ui/march/site_widget_data.h"
#include "ui/views/view_manager.h"

namespace Pellory {

void ReportDetailPopulator::RuntimeInitialize() {
    AddCallback("go_to_realm_location", &ReportDetailPopulator::GoToRealmLocation);
}

void ReportDetailPopulator::DesignerInitialize() {
    ViewWidgetPopulator::DesignerInitialize();
    // An empty handler keeps the callback bound in the designer without leaving the view.
    AddCallback("go_to_realm_location", [] {});
}

void ReportDetailPopulator::PopulateBuildingName(const char* key) {
    widgetData[key] = LocalizedString("Multisite");
    // `key` is captured as a bare pointer, so it must outlive the request, as a string literal
    // does. An empty name replaces the placeholder with null.
    SiteWidgetData::FetchBuildingName(Place(), {this, [this, key](const std::string& name) {
                                                    widgetData[key] = name.empty() ? Value() : Value(name);
                                                    SetDirty();
                                                }});
}

void ReportDetailPopulator::GoToRealmLocation() {
    // The place is read first, because dismissing the layer may destroy this view.
    const RealmCoordinate place = Place();
    const ViewHash view = GetViewController()->viewHash;
    // The layers below go first, then the view's own, and the map moves last.
    ViewManager::Instance().DismissAllViewsInLayersBelowViewLayer(view);
    ViewManager::Instance().DismissAllViewsInViewLayer(view);
    RealmService::GoToRealmLocation(place.x, place.y);
}

} // namespace Pellory
