#pragma once

#include "ui/widgets/input/long_press_button_widget.h"

namespace Engine {
class Image;
class Text;
} // namespace Engine

namespace Nuvo {

/// A long-press button that shows the progress of the press, as a text, as an image or as both.
class PelloryLongPressButtonWidget : public LongPressButtonWidget {
public:
    void UpdateProgress(float ratio) override;

    static void Describe(Fields<PelloryLongPressButtonWidget>& fields);

private:
    Handle<Text> progressText;
    /// The image must have the type `Filled`.
    Handle<Image> progressImage;
};

} // namespace Nuvo
