#pragma once

#include "engine/camera/geometry.h"
#include "engine/math/color.h"
#include "engine/math/rect.h"
#include "engine/scene/component.h"
#include "engine/scene/layers.h"
#include "runtime/enum_names.h"

namespace Engine {

class RenderTexture;

/// An overlay camera draws only as part of a base camera's stack, over it and into its part of its target.
NAMED_ENUM(CameraRenderType, Base, Overlay);

/// Looks along its node's z axis. Screen points are pixels, and viewport points fractions, from the
/// bottom left; the z of either is the distance in front of the camera.
class Camera final : public Component {
public:
    Camera();
    ~Camera() override;

    /// The first enabled one whose node has the tag "MainCamera", or null.
    static Handle<Camera> Main();
    /// Those that draw, in their order: the base cameras by rising depth, each followed by its stack.
    static std::vector<Handle<Camera>> DrawOrder();

    bool IsOrthographic() const { return orthographic; }
    void SetOrthographic(bool value);
    /// Half the height that an orthographic camera sees.
    float OrthographicSize() const { return orthographicSize; }
    void SetOrthographicSize(float value);
    /// From bottom to top, in degrees.
    float FieldOfView() const { return fieldOfView; }
    void SetFieldOfView(float value);
    float NearClipPlane() const { return nearClipPlane; }
    float FarClipPlane() const { return farClipPlane; }

    uint32_t CullingMask() const { return cullingMask; }
    void SetCullingMask(uint32_t value);
    bool Sees(const SceneNode& target) const { return (cullingMask >> target.Layer() & 1) != 0; }
    /// What a base camera starts from; a clear colour leaves what earlier cameras drew.
    Color BackgroundColor() const { return backgroundColor; }
    void SetBackgroundColor(Color value);

    CameraRenderType RenderType() const { return renderType; }
    void SetRenderType(CameraRenderType value);
    const std::vector<Handle<Camera>>& Stack() const { return stack; }
    void SetStack(std::vector<Handle<Camera>> overlays);

    /// Null is the screen.
    const Ref<RenderTexture>& TargetTexture() const { return targetTexture; }
    void SetTargetTexture(Ref<RenderTexture> value);
    Rect PixelRect() const;
    float PixelWidth() const { return PixelRect().width; }
    float PixelHeight() const { return PixelRect().height; }
    float Aspect() const { return PixelWidth() / PixelHeight(); }
    /// The height that it sees at a distance, in world units.
    float ViewHeightAt(float distance) const;

    Vector3 WorldToScreenPoint(Vector3 world) const { return ViewportToScreenPoint(WorldToViewportPoint(world)); }
    Vector3 ScreenToWorldPoint(Vector3 screen) const { return ViewportToWorldPoint(ScreenToViewportPoint(screen)); }
    Vector3 WorldToViewportPoint(Vector3 world) const;
    Vector3 ViewportToWorldPoint(Vector3 point) const;
    Vector3 ScreenToViewportPoint(Vector3 screen) const;
    Vector3 ViewportToScreenPoint(Vector3 point) const;
    /// From the near plane.
    Ray ScreenPointToRay(Vector2 screen) const;
    Ray ViewportPointToRay(Vector2 point) const;

    /// To its own space, whatever its node's scale.
    Affine WorldToView() const;
    /// From its own space to (x, y, w), where x / w and y / w are the screen point.
    Affine ViewToScreen() const;

    static void Describe(Fields<Camera>& fields);

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    /// The one whose target and viewport it uses.
    const Camera& Base() const;

    bool orthographic = false;
    float orthographicSize = 5;
    float fieldOfView = 60;
    float nearClipPlane = 0.3f;
    float farClipPlane = 1000;
    /// Deeper cameras draw later.
    float depth = 0;
    uint32_t cullingMask = Layers::allMask;
    Color backgroundColor = Color::Black();
    CameraRenderType renderType = CameraRenderType::Base;
    std::vector<Handle<Camera>> stack;
    Ref<RenderTexture> targetTexture;
    Rect viewport{0, 0, 1, 1};
};

} // namespace Engine
