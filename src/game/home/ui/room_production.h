#pragma once

#include "engine/tween/tween.h"
#include "game/inventory/records/resource.h"
#include "observation/observation_set.h"
#include "runtime/value.h"

namespace Pellory {

/// Writes what a room has produced into the room's widget data, for as long as it lives. It waits until the player has
/// unfolded collecting.
class RoomProduction : public Object {
public:
    RoomProduction(ResourceType type, const ValueDictionary& widgetData, Callback<> onChanged)
        : resourceType(static_cast<int>(type)), widgetData(widgetData), onChanged(std::move(onChanged)) {}

    /// The data of a room that offers nothing.
    static void PopulateNothing(const ValueDictionary& widgetData);

private:
    void OnConstructed() override;
    void SetUpOnceUnfolded();
    void OnResourcesUpdate();
    void TestCollectable();

    int resourceType;
    ValueDictionary widgetData;
    Callback<> onChanged;
    ObservationSet unfoldingObservation;
    ObservationSet timerObservation;
    Tween pendingTest;
};

} // namespace Pellory
