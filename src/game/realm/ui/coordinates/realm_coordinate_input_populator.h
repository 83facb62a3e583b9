#pragma once

#include "game/common/ui/view_widget_populator.h"
#include "game/realm/records/bookmark.h"
#include "game/realm/records/realm_coordinate.h"

namespace Pellory {

/// Takes the camera to a typed tile or to a pin, and removes pins.
class RealmCoordinateInputPopulator : public ViewWidgetPopulator {
public:
    static ValueList SetupArgs(RealmCoordinate coordinate) { return {coordinate.x, coordinate.y}; }

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ValueList& args) override;
    void StartRuntimePopulating() override;

private:
    void Refill();
    void OnGoToCoordinate(RealmCoordinate tile);
    void OnGoToBookmark(const Ref<Bookmark>& bookmark);
    void OnDeleteBookmark(const Ref<Bookmark>& bookmark);

    RealmCoordinate placeholderCoords;
};

} // namespace Pellory
