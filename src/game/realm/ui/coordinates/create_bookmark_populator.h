#pragma once

#include "game/common/ui/view_widget_populator.h"
#include "game/realm/records/bookmark.h"
#include "game/realm/records/realm_coordinate.h"

namespace Pellory {

/// Saves a pin on a tile under a name of the player's choice.
class CreateBookmarkPopulator : public ViewWidgetPopulator {
public:
    static ValueList SetupArgs(RealmCoordinate coordinate, Bookmark::Type type, const std::string& defaultName) {
        return {coordinate, type, defaultName};
    }

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ValueList& args) override;
    void StartRuntimePopulating() override;

private:
    void OnSave();

    RealmCoordinate realmCoordinate;
    Bookmark::Type bookmarkType = Bookmark::Type::DEFAULT;
    std::string defaultName;
    std::string inputText;
};

} // namespace Pellory
