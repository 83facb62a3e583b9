#pragma once

#include "ui/widgets/widget.h"

namespace Engine {
class Image;
}

namespace Nuvo {

/// Shows a number from 0 to 1 as a filled image's amount, or as any other image's width in its parent.
class ImageProgressWidget : public Widget {
public:
    void Setup(const ValueList& arguments = {}) override;

    /// As last shown.
    float Progress() const { return progress; }

    static void Describe(Fields<ImageProgressWidget>& fields);
    static void Wire(ImageProgressWidget& widget);

    WidgetDataKey progressDataKey;
    Handle<Image> image;

protected:
    virtual void UpdateProgress();

    /// Clamps it.
    void ShowProgress(float value);
    /// A value without a number form is logged under that name, and counts as 0.
    float ToProgress(const Value& value, std::string_view name) const;

private:
    float progress = 0;
};

} // namespace Nuvo
