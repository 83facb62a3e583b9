#pragma once

#include "game/home/ui/main_room_populator.h"
#include "game/home/ui/razeze_room_populator.h"

namespace Pellory {

/// The populator of a room in a scene for testing art. `SetFurniture` sets the widget data of the room's furniture
/// slots.
template <class RoomPopulator>
class ArtTestingPopulator final : public RoomPopulator {
public:
    void SetFurniture(const DictionaryRef& furnitureSlots) {
        this->widgetData["furniture_slots"] = furnitureSlots;
        this->SetDirty();
    }
};

using ArtTestingRoomPopulator = ArtTestingPopulator<MainRoomPopulator>;
using ArtTestingRazezeRoomPopulator = ArtTestingPopulator<RazezeRoomPopulator>;

} // namespace Pellory
