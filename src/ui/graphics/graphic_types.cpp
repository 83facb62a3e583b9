/*
 * Enters the rounded, capsule and progress bar graphics into the type registry.
 */
#include "ui/graphics/graphic_types.h"

#include "engine/data/type_registry.h"
#include "ui/graphics/pellory_capsule_image.h"
#include "ui/graphics/progress_bar_image.h"
#include "ui/graphics/rounded_corner_image.h"
#include "ui/graphics/rounded_rect_graphic.h"

namespace Nuvo {

void RegisterGraphicTypes(TypeRegistry& registry) {
    registry.Add<RoundedRectGraphic>().Add<RoundedCornerImage>().Add<ProgressBarImage>();
    // The unqualified `CapsuleImage` is the one in `Nuvo`; the other needs its own name.
    registry.Add<CapsuleImage>().Add<Pellory::UI::CapsuleImage>("PelloryCapsuleImage");
}

} // namespace Nuvo
