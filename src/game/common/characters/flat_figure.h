#pragma once

#include "engine/scene/component.h"

namespace Pellory {

/// The body of a character that is made of pictures, drawn looking to the right. However its parent turns, it faces
/// the main camera, and is mirrored while the parent looks to the left.
class FlatFigure final : public Component {
public:
    static void Describe(Fields<FlatFigure>&) {}

private:
    void OnLateUpdate() override;
};

} // namespace Pellory
