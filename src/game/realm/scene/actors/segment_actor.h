#pragma once

#include "engine/scene/component.h"
#include "game/realm/records/realm_range.h"

namespace Engine {
class Renderer;
}

namespace Pellory {

/// A plain tile for one segment, coloured by its place on the map.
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
