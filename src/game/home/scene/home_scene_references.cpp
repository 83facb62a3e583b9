#include "game/home/scene/home_scene_references.h"

#include "runtime/fields.h"

namespace Pellory {

void HomeSceneReferences::Describe(Fields<HomeSceneReferences>& fields) {
    fields.Add("homeCamera", &HomeSceneReferences::homeCamera);
}

} // namespace Pellory
