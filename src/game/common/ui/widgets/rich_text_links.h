#pragma once

#include "engine/input/handlers.h"
#include "engine/math/rect.h"
#include "engine/scene/component.h"

namespace Engine {
class Text;
class TextLayout;
} // namespace Engine

namespace Pellory {

class RichTextLinkUtility {
public:
    struct LinkRect {
        std::string id;
        Rect rect;
    };

    /// In the label's own space. A link that is wrapped or cut off has none.
    static std::vector<LinkRect> GetLinkRects(const TextLayout& layout);
};

/// Opens the web address of a link that is tapped, and hands on a tap beside the links, as on a cell's
/// text. Its label must be a raycast target.
class RichTextHtmlLinkInterpreter : public Component, public IClickHandler {
public:
    void OnPointerClick(const PointerEvent& event) override;

    static void Describe(Fields<RichTextHtmlLinkInterpreter>& fields);

private:
    Handle<Text> text;
};

} // namespace Pellory
