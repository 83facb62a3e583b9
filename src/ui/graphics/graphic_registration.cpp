/*
 * Enters the graphic components into the type registry, some of them together with methods that
 * are registered by name.
 */
#include "ui/graphics/graphic_registration.h"

#include "engine/data/type_registry.h"
#include "ui/graphics/pellory_capsule_image.h"
#include "ui/graphics/progress_bar_image.h"
#include "ui/graphics/render_texture_controller.h"
#include "ui/graphics/render_texture_portal_controller.h"
#include "ui/graphics/render_texture_view.h"
#include "ui/graphics/rounded_corner_image.h"
#include "ui/graphics/rounded_rect_graphic.h"
#include "ui/graphics/sprite_animation.h"
#include "ui/graphics/ui_material_renderer.h"

namespace Nuvo {

void RegisterGraphicTypes(TypeRegistry& registry) {
    registry.Add<RoundedRectGraphic>().Add<RoundedCornerImage>().Add<ProgressBarImage>();
    // Both classes are called `CapsuleImage` in C++, so the second one gets a name of its own to
    // keep them apart.
    registry.Add<Nuvo::CapsuleImage>().Add<Pellory::UI::CapsuleImage>("PelloryCapsuleImage");
    // The text is separate from the C++ name, so renaming the function doesn't change the name it
    // is registered under.
    registry.Add<SpriteAnimation>().Method("Play", &SpriteAnimation::Play);
    registry.Add<RenderTextureController>().Add<RenderTexturePortalController>().Add<RenderTextureView>();
    registry.Add<UIMaterialRenderer>()
        .Method("SetGrayscaleAmount", &UIMaterialRenderer::SetGrayscaleAmount)
        .Method("SetOverlayAmount", &UIMaterialRenderer::SetOverlayAmount);
}

} // namespace Nuvo
