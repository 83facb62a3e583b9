#pragma once

#include "game/realm/scene/minimap/minimap_marker.h"

namespace Engine {
class Text;
}

namespace Pellory {

/// The name of a zone on the minimap.
class MinimapZoneLabel final : public MinimapMarker {
public:
    void SetLabelText(const std::string& text);

    static void Describe(Fields<MinimapZoneLabel>& fields);

private:
    Handle<Text> label;
};

} // namespace Pellory
