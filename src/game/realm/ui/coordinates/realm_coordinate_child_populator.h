#pragma once

#include "foundation/localization/localized_string.h"
#include "game/realm/records/realm_coordinate.h"
#include "ui/views/view_layer_pair.h"
#include "ui/widgets/child_widget_populator.h"

namespace Pellory {

struct Bookmark;
struct ConfirmationPopupTemplate;

/// Shows the coordinates of a place, and lets the player bookmark it. The tag `RealmCoordinates` from `data/kit/` adds
/// this to a view.
class RealmCoordinateChildPopulator : public ChildWidgetPopulator {
public:
    static constexpr const char* POPULATOR_DATA_KEY = "coordinate_data";

    /// Returns the value that the parent view must write into its widget data under the key "realm_coordinates".
    static DictionaryRef Populate(RealmCoordinate coordinate) { return {{POPULATOR_DATA_KEY, coordinate}}; }

    void OnBaseDictionaryChangeFromParent(const DictionaryRef& parentData) override;

    static void Describe(Fields<RealmCoordinateChildPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void StartRuntimePopulating() override;

private:
    /// Returns the first of the player's bookmarks for this tile, or null if there is none.
    Ref<Bookmark> BookmarkOnTile() const;
    void UpdateIsBookmarked();
    void OnCreateBookmark();
    void OnDeleteBookmark();

    ViewLayerPair createBookmarkView;
    ViewLayerPair manageBookmarksView;
    /// The popup that appears if the player can't have more bookmarks. Its message contains the number of bookmarks
    /// that the player has, and the largest possible number.
    Ref<ConfirmationPopupTemplate> bookmarkSlotsFullTemplate;
    RealmCoordinate realmCoordinate = RealmCoordinate::Empty();
};

} // namespace Pellory
