#pragma once

#include "ui/widgets/widget.h"

namespace Engine {
class Image;
}

namespace Nuvo {

/// Shows a progress from 0 to 1 on an image. An image of the type `Filled` is filled by this share. Any other image
/// covers this share of its parent's width.
class ImageProgressWidget : public Widget {
public:
    void Setup(const ListRef& arguments = {}) override;

    /// Returns the progress that `ShowProgress` has last shown.
    float Progress() const { return progress; }

    static void Describe(Fields<ImageProgressWidget>& fields);
    static void Wire(ImageProgressWidget& widget);

    WidgetDataKey progressDataKey;
    Handle<Image> image;

protected:
    virtual void UpdateProgress();

    /// Shows the progress. A value outside the range from 0 to 1 becomes 0 or 1.
    void ShowProgress(float value);
    /// Converts a number, a text, a `bool` or null to a number. For any other value, logs an error with `name` and
    /// returns 0. Throws `FormatError` if a text contains no number.
    float ToProgress(const Value& value, std::string_view name) const;

private:
    float progress = 0;
};

} // namespace Nuvo
