#pragma once

#include "game/realm/records/realm_coordinate.h"
#include "ui/widgets/child_widget_populator.h"

namespace Pellory {

/// Two fields in which the player types the coordinates of a tile. If a field contains no number, the number of its
/// placeholder is used.
class RealmCoordinateInputChildPopulator : public ChildWidgetPopulator {
public:
    static constexpr const char* POPULATOR_DATA_KEY = "placeholder_coordinate_data";

    /// Returns the value that the parent view must write into its widget data under the key "coordinate_input".
    static DictionaryRef Populate(RealmCoordinate coordinate) { return {{POPULATOR_DATA_KEY, coordinate}}; }

    void OnBaseDictionaryChangeFromParent(const DictionaryRef& parentData) override;

protected:
    void RuntimeInitialize() override;

private:
    void OnXChanged(const std::string& text);
    void OnYChanged(const std::string& text);
    void UpdateGoToArguments();

    std::optional<RealmCoordinate> placeholderCoordinate;
    RealmCoordinate inputCoordinate;
};

} // namespace Pellory
