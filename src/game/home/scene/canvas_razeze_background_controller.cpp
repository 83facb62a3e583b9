/*
 * Attaches a canvas to a given camera at a fixed plane distance and replaces the sprite of its
 * background image on request.
 */
#include "game/home/scene/canvas_razeze_background_controller.h"

#include "engine/camera/camera.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/image.h"
#include "engine/data/type_registry.h"
#include "engine/render/sprite.h"
#include "runtime/fields.h"

namespace Pellory {

void CanvasRazezeBackgroundController::SetupCanvas(Handle<Camera> camera) {
    canvas->SetWorldCamera(std::move(camera));
    canvas->SetPlaneDistance(CANVAS_PLANE_DISTANCE);
}

void CanvasRazezeBackgroundController::UpdateBackground(Ref<Sprite> sprite) {
    backgroundImage->SetSprite(std::move(sprite));
}

void CanvasRazezeBackgroundController::Describe(Fields<CanvasRazezeBackgroundController>& fields) {
    // Neither SetupCanvas nor UpdateBackground checks its handle for null, so both fields must be
    // filled before these methods are called.
    fields.Add("canvas", &CanvasRazezeBackgroundController::canvas)
        .Add("backgroundImage", &CanvasRazezeBackgroundController::backgroundImage);
}

const Registration canvasRazezeBackgroundController([](TypeRegistry& types) {
    types.Add<CanvasRazezeBackgroundController>();
});

} // namespace Pellory
