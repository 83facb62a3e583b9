#pragma once

#include "engine/scene/component.h"

namespace Engine {
class Camera;
}

namespace Pellory {

/// The body of a close-up that is made of pictures. However its parent turns, it faces the nearest camera that shows
/// it. What is left of the turn moves the parts that are nearer to the viewer against those behind them.
class CloseupFigure final : public Component {
public:
    struct Part {
        Handle<SceneNode> node;
        /// How near the viewer it is, in units of its parent. It moves sideways by that much at most.
        float depth = 0;

        static void Describe(Fields<Part>& fields);
    };

    static void Describe(Fields<CloseupFigure>& fields);

private:
    void OnLateUpdate() override;

    Handle<Camera> FindCamera() const;

    std::vector<Part> parts;
};

} // namespace Pellory
