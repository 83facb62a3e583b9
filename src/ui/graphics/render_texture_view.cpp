#include "ui/graphics/render_texture_view.h"

#include "engine/camera/camera.h"
#include "engine/canvas/raw_image.h"
#include "engine/data/instantiate.h"
#include "foundation/ui/transform_extension.h"
#include "runtime/fields.h"
#include "ui/graphics/render_texture_controller.h"

namespace Nuvo {

void RenderTextureView::SetObjectLayerIncludingChildren(SceneNode& root, int layer) {
    TransformExtension::RecursiveSetLayer(root, layer);
}

void RenderTextureView::OnCreate() {
    renderCamera = Instantiate(*cameraTemplate);
    if (cameraRenderTextureController)
        cameraRenderTextureController->Setup(renderCamera);
    SetupAspectRatio(*cameraRenderTarget, *renderCamera);
}

void RenderTextureView::OnDestroy() {
    if (renderCamera)
        renderCamera->Node().Destroy();
}

void RenderTextureView::SetupAspectRatio(RawImage& image, Camera& camera) const {
    const Vector2 pixels = image.GetTexture()->Size().ToFloat();
    const float height = contentRectTransform->Height();
    const float scale = height / pixels.y;
    // The image is enlarged twice, by its scale and by its size. So on a tall screen, it reaches beyond the content.
    // `fieldOfViewGrowth` decides how far a larger field of view makes up for this.
    const float fieldOfViewFactor = (scale - 1) * fieldOfViewGrowth + 1;
    camera.SetFieldOfView(camera.FieldOfView() * fieldOfViewFactor);
    image.Node().SetLocalScale(Vector3::One() * scale);
    image.GetRectTransform().SetSizeWithCurrentAnchors(/*axis=*/0, pixels.x * scale);
    image.GetRectTransform().SetSizeWithCurrentAnchors(/*axis=*/1, height);
}

void RenderTextureView::Describe(Fields<RenderTextureView>& fields) {
    fields.Add("camera", &RenderTextureView::cameraTemplate)
        .Add("image", &RenderTextureView::cameraRenderTarget)
        .Add("controller", &RenderTextureView::cameraRenderTextureController)
        .Add("content", &RenderTextureView::contentRectTransform)
        .Add("aspectProgression", &RenderTextureView::fieldOfViewGrowth);
}

} // namespace Nuvo
