#pragma once

#include "engine/scene/component.h"

namespace Engine {
class CanvasGroup;
class RectTransform;
class Text;
} // namespace Engine

namespace Pellory {

/// Shows a text at one point in the preview of a map.
class MapPreviewCanvasController final : public Component {
public:
    /// Shows the text at this position, in front of its sibling nodes.
    void ShowInfo(float x, float y, const std::string& text);
    void HideInfo();

    static void Describe(Fields<MapPreviewCanvasController>& fields);

private:
    Handle<Text> infoText;
    Handle<RectTransform> infoTransform;
    Handle<CanvasGroup> infoCanvasGroup;
};

} // namespace Pellory
