/*
 * Makes the utility components known to the type registry. For the two alpha types it also binds
 * `SetAlpha` under its name, and the group adds its `Wire` function in the same chain.
 */
#include "ui/utility/utility_registration.h"

#include "engine/data/type_registry.h"
#include "ui/utility/alpha_material_controller.h"
#include "ui/utility/fixed_axis_path_mover.h"
#include "ui/utility/renderer_sorting_order_controller.h"
#include "ui/utility/sprite_atlas_loader.h"

namespace Nuvo {

void RegisterUtilityTypes(TypeRegistry& registry) {
    registry.Add<AlphaMaterialController>().Method("SetAlpha", &AlphaMaterialController::SetAlpha);
    registry.Add<AlphaMaterialGroup>()
        .Wire(&AlphaMaterialGroup::Wire)
        .Method("SetAlpha", &AlphaMaterialGroup::SetAlpha);
    registry.Add<FixedAxisPathMover>().Add<RendererSortingOrderController>().Add<SpriteAtlasLoader>();
}

} // namespace Nuvo
