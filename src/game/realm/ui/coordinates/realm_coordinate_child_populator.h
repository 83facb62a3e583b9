#pragma once

#include "foundation/localization/localized_string.h"
#include "game/realm/records/realm_coordinate.h"
#include "ui/views/view_layer_pair.h"
#include "ui/widgets/child_widget_populator.h"

namespace Pellory {

struct Bookmark;
struct ConfirmationPopupTemplate;

/// The place that a screen is about, which the player can pin; the kit's `RealmCoordinates` brings one.
class RealmCoordinateChildPopulator : public ChildWidgetPopulator {
public:
    static constexpr const char* POPULATOR_DATA_KEY = "coordinate_data";

    /// What a screen puts under "realm_coordinates".
    static ValueDictionary Populate(RealmCoordinate coordinate) { return {{POPULATOR_DATA_KEY, coordinate}}; }

    void OnBaseDictionaryChangeFromParent(const ValueDictionary& dictionary) override;

    static void Describe(Fields<RealmCoordinateChildPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void StartRuntimePopulating() override;

private:
    /// Of several, the first.
    Ref<Bookmark> PinHere() const;
    void UpdatePinned();
    void OnPin();
    void OnUnpin();

    ViewLayerPair createBookmarkView;
    ViewLayerPair manageBookmarksView;
    /// Its message is a format for the number of pins and for the most there can be.
    Ref<ConfirmationPopupTemplate> bookmarkSlotsFullTemplate;
    RealmCoordinate realmCoordinate = RealmCoordinate::Empty();
};

} // namespace Pellory
