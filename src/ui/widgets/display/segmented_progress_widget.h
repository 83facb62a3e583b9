#pragma once

#include "ui/widgets/widget.h"

namespace Engine {
class Image;
class Sprite;
} // namespace Engine

namespace Nuvo {

/// Shows a number by filling a row of images. By default, these are the images of the child nodes. When the row is
/// full, it is filled again from its start, with the next sprite.
class SegmentedProgressWidget : public Widget {
public:
    void Setup(const ListRef& arguments = {}) override;

    static void Describe(Fields<SegmentedProgressWidget>& fields);
    static void Wire(SegmentedProgressWidget& widget);

    WidgetDataKey progressDataKey;

private:
    void UpdateProgress();
    void ShowCount(int count);

    Ref<Sprite> socketSprite;
    std::vector<Ref<Sprite>> segmentSprites;
    std::vector<Handle<Image>> segments;
};

} // namespace Nuvo
