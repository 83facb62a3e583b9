#pragma once

#include "engine/scene/component.h"

namespace Pellory {

/// The body of a character, made of flat pictures that show the character looking to the right. The body always faces
/// the main camera. It is mirrored when its parent node looks to the left.
class FlatFigure final : public Component {
public:
    static void Describe(Fields<FlatFigure>&) {}

private:
    void OnLateUpdate() override;
};

} // namespace Pellory
