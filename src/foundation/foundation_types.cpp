/*
 * Enters five component types for singletons, routines and pooling into the registry that the
 * caller passes in. They are added by type alone, without named methods or wiring functions.
 */
#include "foundation/foundation_types.h"

#include "engine/data/type_registry.h"
#include "foundation/pools/object_pool.h"
#include "foundation/pools/poolable_object.h"
#include "foundation/pools/poolable_ui_object.h"
#include "foundation/routines/coroutine_runner.h"
#include "foundation/singletons/clear_singletons.h"

namespace Nuvo {

void RegisterFoundationTypes(TypeRegistry& registry) {
    registry.Add<ClearSingletons>().Add<CoroutineRunner>();
    registry.Add<ObjectPool>().Add<PoolableObject>().Add<PoolableUIObject>();
}

} // namespace Nuvo
