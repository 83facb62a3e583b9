/*
 * Enters the components for singletons, routines, pools, user interface and debugging into a type
 * registry that the caller provides. Most are added by type alone, while the object pool also
 * passes a wiring function and the debug menu two named methods.
 */
#include "foundation/foundation_registration.h"

#include "engine/data/type_registry.h"
#include "foundation/debug/debug_key.h"
#include "foundation/debug/debug_menu_manager.h"
#include "foundation/debug/debug_overlay_controller.h"
#include "foundation/debug/editor_aids.h"
#include "foundation/pools/object_pool.h"
#include "foundation/pools/poolable_object.h"
#include "foundation/pools/poolable_ui_object.h"
#include "foundation/routines/coroutine_runner.h"
#include "foundation/singletons/clear_singletons.h"
#include "foundation/ui/multi_tint_button.h"
#include "foundation/ui/press_detector.h"
#include "foundation/ui/ui_collider.h"

namespace Nuvo {

void RegisterFoundationTypes(TypeRegistry& registry) {
    registry.Add<ClearSingletons>().Add<CoroutineRunner>();
    registry.Add<ObjectPool>().Wire(&ObjectPool::UseChildrenAsTemplates);
    registry.Add<PoolableObject>().Add<PoolableUIObject>();
    registry.Add<MultiTintButton>().Add<PressDetector>().Add<UICollider>();
    // The texts are independent of the C++ names. If a method is renamed, its text stays the same
    // until it is changed here too, and so does anything that looks the method up by that text.
    registry.Add<DebugMenuManager>()
        .Method("ShowDebugMenu", &DebugMenuManager::ShowDebugMenu)
        .Method("CloseDebugMenu", &DebugMenuManager::CloseDebugMenu);
    registry.Add<DebugKey>().Add<DebugOverlayController>().Add<DebugRuler>().Add<GridRuler>();
}

} // namespace Nuvo
