#pragma once

#include "game/common/ui/view_widget_populator.h"
#include "game/realm/records/bookmark.h"
#include "game/realm/records/realm_coordinate.h"

namespace Pellory {

/// Asks the player for a name, and saves a bookmark for a tile under this name.
class CreateBookmarkPopulator : public ViewWidgetPopulator {
public:
    static ListRef SetupArgs(RealmCoordinate coordinate, Bookmark::Type type, const std::string& defaultName) {
        return {coordinate, type, defaultName};
    }

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ListRef& args) override;
    void StartRuntimePopulating() override;

private:
    void OnSave();

    RealmCoordinate realmCoordinate;
    Bookmark::Type bookmarkType = Bookmark::Type::DEFAULT;
    std::string defaultName;
    std::string inputText;
};

} // namespace Pellory
