#pragma once

#include "game/common/ui/view_widget_populator.h"
#include "game/realm/records/bookmark.h"
#include "game/realm/records/realm_coordinate.h"

namespace Pellory {

/// Moves the camera to a tile that the player types, or to one of the player's bookmarks. The player can also remove
/// bookmarks here.
class RealmCoordinateInputPopulator : public ViewWidgetPopulator {
public:
    static ListRef SetupArgs(RealmCoordinate coordinate) { return {coordinate.x, coordinate.y}; }

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ListRef& args) override;
    void StartRuntimePopulating() override;

private:
    void Refill();
    void OnGoToCoordinate(RealmCoordinate tile);
    void OnGoToBookmark(const Ref<Bookmark>& bookmark);
    void OnDeleteBookmark(const Ref<Bookmark>& bookmark);

    RealmCoordinate placeholderCoords;
};

} // namespace Pellory
