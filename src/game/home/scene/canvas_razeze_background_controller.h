#pragma once

#include "engine/scene/component.h"

namespace Engine {
class Camera;
class Canvas;
class Image;
class Sprite;
} // namespace Engine

namespace Pellory {

/// The background picture for the close-up of a hero. Its node is inactive until a view shows it.
class CanvasRazezeBackgroundController final : public Component {
public:
    static constexpr float CANVAS_PLANE_DISTANCE = 25;

    void SetupCanvas(Handle<Camera> camera);
    void UpdateBackground(Ref<Sprite> sprite);

    static void Describe(Fields<CanvasRazezeBackgroundController>& fields);

protected:
    void OnCreate() override { Node().SetActive(false); }

private:
    Handle<Canvas> canvas;
    Handle<Image> backgroundImage;
};

} // namespace Pellory
