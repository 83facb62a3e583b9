#pragma once

#include "ui/widgets/input/long_press_button_widget.h"

namespace Engine {
class Image;
class Text;
} // namespace Engine

namespace Nuvo {

/// A long-press button that shows how far the press has come. Either display may be missing.
class PelloryLongPressButtonWidget : public LongPressButtonWidget {
public:
    void UpdateProgress(float ratio) override;

    static void Describe(Fields<PelloryLongPressButtonWidget>& fields);

private:
    Handle<Text> progressText;
    /// Of the filled type.
    Handle<Image> progressImage;
};

} // namespace Nuvo
