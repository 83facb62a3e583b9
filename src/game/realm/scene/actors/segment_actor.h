#pragma once

#include "engine/scene/component.h"
#include "game/realm/records/realm_range.h"

namespace Engine {
class Renderer;
}

namespace Pellory {

/// Shows one segment of the map as a plain area. Its colour depends on the position in the city.
class SegmentActor final : public Component {
public:
    void Setup(const RealmRange& range);
    const RealmRange& GetRealmRange() const { return realmRange; }

    static void Describe(Fields<SegmentActor>& fields);

private:
    Handle<Renderer> segmentRenderer;
    int mapGroupIndex = 0;
    RealmRange realmRange;
};

} // namespace Pellory
