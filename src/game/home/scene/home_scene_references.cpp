/*
 * Gives the field `homeCamera` its text name, and adds the class to the type registry through a
 * `Registration` constant.
 */
#include "game/home/scene/home_scene_references.h"

#include "engine/data/type_registry.h"
#include "runtime/fields.h"

namespace Pellory {

void HomeSceneReferences::Describe(Fields<HomeSceneReferences>& fields) {
    fields.Add("homeCamera", &HomeSceneReferences::homeCamera);
}

const Registration homeSceneReferences([](TypeRegistry& types) { types.Add<HomeSceneReferences>(); });

} // namespace Pellory
