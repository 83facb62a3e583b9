#pragma once

#include "engine/scene/scene_node.h"

namespace Pellory {

/// Creates a model that consists of one square picture. The picture is one unit high, and stands on the origin of its
/// parent. Data files refer to such a model by `standee:` and the address of the picture.
Ref<SceneNode> CreateStandee(const std::string& pictureAddress);

} // namespace Pellory
