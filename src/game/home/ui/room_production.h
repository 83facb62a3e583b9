#pragma once

#include "engine/tween/tween.h"
#include "game/inventory/records/resource.h"
#include "observation/observation_set.h"
#include "runtime/value.h"

namespace Pellory {

/// Updates the widget data about the resource that a room produces, for as long as this object exists. Does nothing
/// until the player has the unfolding `UnfoldingStep::TAP_TO_COLLECT`.
class RoomProduction : public Object {
public:
    RoomProduction(ResourceType type, const DictionaryRef& widgetData, Callback<> onChanged)
        : resourceType(static_cast<int>(type)), widgetData(widgetData), onChanged(std::move(onChanged)) {}

    /// Sets the widget data of a room in which there is nothing to collect.
    static void PopulateWithoutProduction(const DictionaryRef& widgetData);

private:
    void OnConstructed() override;
    void SetUpOnceUnfolded();
    void OnResourcesUpdate();
    void UpdateCollectable();

    int resourceType;
    DictionaryRef widgetData;
    Callback<> onChanged;
    ObservationSet unfoldingObservation;
    ObservationSet timerObservation;
    Tween nextUpdate;
};

} // namespace Pellory
