/*
 * Adds six mesh and button effect types to a type registry, two of them with a named method.
 */
#include "ui/effects/effect_types.h"

#include "engine/data/type_registry.h"
#include "ui/effects/arc_mesh_effect.h"
#include "ui/effects/button_effect_controller.h"
#include "ui/effects/button_mesh_effect.h"
#include "ui/effects/gradient_mesh_effect.h"
#include "ui/effects/sprite_overlay_mesh_effect.h"
#include "ui/effects/uv2_mapper.h"

namespace Nuvo {

void RegisterEffectTypes(TypeRegistry& registry) {
    registry.Add<ArcMeshEffect>()
        .Add<GradientMeshEffect>()
        .Add<SpriteOverlayMeshEffect>()
        .Add<ButtonEffectController>();
    // This begins a new statement, so that `Method` directly follows the `Add` of the class whose
    // member it takes.
    registry.Add<ButtonMeshEffect>().Method("SetGrayscale", &ButtonMeshEffect::SetGrayscale);
    registry.Add<UV2Mapper>().Method("SetAnimationSpeed", &UV2Mapper::SetAnimationSpeed);
}

} // namespace Nuvo
