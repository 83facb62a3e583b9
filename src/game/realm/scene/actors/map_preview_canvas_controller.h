#pragma once

#include "engine/scene/component.h"

namespace Engine {
class CanvasGroup;
class RectTransform;
class Text;
} // namespace Engine

namespace Pellory {

/// A text at a point of a map's preview.
class MapPreviewCanvasController final : public Component {
public:
    /// In front of all that lies beside it.
    void ShowInfo(float x, float y, const std::string& text);
    void HideInfo();

    static void Describe(Fields<MapPreviewCanvasController>& fields);

private:
    Handle<Text> infoText;
    Handle<RectTransform> infoTransform;
    Handle<CanvasGroup> infoCanvasGroup;
};

} // namespace Pellory
