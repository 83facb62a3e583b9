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

    /// Returns the rectangle of each link, in the local space of the label. Leaves out links that are cut off or
    /// continue on another line.
    static std::vector<LinkRect> GetLinkRects(const TextLayout& layout);
};

/// Opens the web address of a link when the player taps it. Taps beside links, and on links to places in the city, are
/// passed on to the parent nodes. The text must be a raycast target.
class RichTextHtmlLinkInterpreter : public Component, public IClickHandler {
public:
    void OnPointerClick(const PointerEvent& event) override;

    static void Describe(Fields<RichTextHtmlLinkInterpreter>& fields);

private:
    Handle<Text> text;
};

} // namespace Pellory
