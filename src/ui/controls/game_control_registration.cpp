/*
 * Enters the game's UI controls in the type registry and gives some of their methods a text name
 * there.
 */
#include "ui/controls/game_control_registration.h"

#include "engine/data/type_registry.h"
#include "ui/controls/horizontal_percent_layout.h"
#include "ui/controls/incremental_slider.h"
#include "ui/controls/pellory_button.h"
#include "ui/controls/pellory_progress_bar.h"
#include "ui/controls/pellory_slider.h"
#include "ui/controls/safe_area_scroller_padder.h"
#include "ui/controls/scroll_height_fitter.h"
#include "ui/controls/scroll_rect_ex.h"
#include "ui/controls/target_content_size_fitter.h"

namespace Nuvo {

void RegisterGameControlTypes(TypeRegistry& registry) {
    // The text names are independent of the C++ names, so renaming a method in the code leaves its
    // registered name as it was. This method belongs to the base class `Views::ActionableButton`.
    registry.Add<PelloryButton>().Method("SetActionable", &Views::ActionableButton::SetActionable);
    registry.Add<PelloryProgressBar>().Add<IncrementalSlider>();
    registry.Add<PellorySlider>()
        .Method("Increment", &PellorySlider::Increment)
        .Method("Decrement", &PellorySlider::Decrement)
        .Method("AutoIncrement", &PellorySlider::AutoIncrement)
        .Method("AutoDecrement", &PellorySlider::AutoDecrement)
        .Method("StopAutoChange", &PellorySlider::StopAutoChange);
    // The declaration of `ExtendedScrollRect` arrives through one of the other headers, so take
    // care when removing an include.
    registry.Add<ExtendedScrollRect>().Method("UpdateScrollability", &ExtendedScrollRect::UpdateScrollability);
    registry.Add<ScrollRectEx>();
    // These two belong together, because the layout skips children without a
    // `PercentLayoutElement`.
    registry.Add<HorizontalPercentLayout>().Add<PercentLayoutElement>();
    registry.Add<TargetContentSizeFitter>().Add<ScrollHeightFitter>();
    registry.Add<SafeAreaScrollerPadder>();
}

} // namespace Nuvo
