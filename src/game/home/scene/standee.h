#pragma once

#include "engine/scene/scene_node.h"

namespace Pellory {

/// A model made of one square picture, a unit high, standing on its parent's origin. `standee:ADDRESS` names it in
/// data.
Ref<SceneNode> CreateStandee(const std::string& pictureAddress);

} // namespace Pellory
