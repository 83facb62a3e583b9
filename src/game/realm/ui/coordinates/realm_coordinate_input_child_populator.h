#pragma once

#include "game/realm/records/realm_coordinate.h"
#include "ui/widgets/child_widget_populator.h"

namespace Pellory {

/// The two fields in which a player types a tile. Whatever is no number stands for the placeholder's.
class RealmCoordinateInputChildPopulator : public ChildWidgetPopulator {
public:
    static constexpr const char* POPULATOR_DATA_KEY = "placeholder_coordinate_data";

    /// What a parent puts under the key that the fields listen to.
    static ValueDictionary Populate(RealmCoordinate coordinate) { return {{POPULATOR_DATA_KEY, coordinate}}; }

    void OnBaseDictionaryChangeFromParent(const ValueDictionary& dictionary) override;

protected:
    void RuntimeInitialize() override;

private:
    void OnXChanged(const std::string& text);
    void OnYChanged(const std::string& text);
    void WriteInput();

    std::optional<RealmCoordinate> placeholderCoordinate;
    RealmCoordinate inputCoordinate;
};

} // namespace Pellory
