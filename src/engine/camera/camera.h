#pragma once

#include "engine/camera/geometry.h"
#include "engine/math/color.h"
#include "engine/math/rect.h"
#include "engine/scene/component.h"
#include "engine/scene/layers.h"
#include "runtime/enum_names.h"

namespace Engine {

class RenderTexture;

/// A base camera draws its own picture. An overlay camera draws over the picture of a base camera, if that camera has
/// it in its stack.
NAMED_ENUM(CameraRenderType, Base, Overlay);

/// A camera that looks along its node's z axis. A screen point is in pixels, and a viewport point is a fraction of the
/// camera's part of the screen. Both count from the bottom left, and their z is the distance in front of the camera.
class Camera final : public Component {
public:
    Camera();
    ~Camera() override;

    /// Returns the first enabled camera whose node has the tag "MainCamera", or null.
    static Handle<Camera> Main();
    /// Returns the cameras that draw, in the order of drawing. The base cameras are sorted by rising depth, and each is
    /// followed by the overlay cameras in its stack.
    static std::vector<Handle<Camera>> DrawOrder();

    bool IsOrthographic() const { return orthographic; }
    void SetOrthographic(bool value);
    /// Half the height that an orthographic camera sees, in world units.
    float OrthographicSize() const { return orthographicSize; }
    void SetOrthographicSize(float value);
    /// The vertical angle that a perspective camera sees, in degrees.
    float FieldOfView() const { return fieldOfView; }
    void SetFieldOfView(float value);
    float NearClipPlane() const { return nearClipPlane; }
    float FarClipPlane() const { return farClipPlane; }

    uint32_t CullingMask() const { return cullingMask; }
    void SetCullingMask(uint32_t value);
    bool Sees(const SceneNode& target) const { return (cullingMask >> target.Layer() & 1) != 0; }
    /// The colour with which a base camera fills its part of the screen or texture before it draws. If the colour is
    /// transparent, the pictures of earlier cameras remain visible.
    Color BackgroundColor() const { return backgroundColor; }
    void SetBackgroundColor(Color value);

    CameraRenderType RenderType() const { return renderType; }
    void SetRenderType(CameraRenderType value);
    const std::vector<Handle<Camera>>& Stack() const { return stack; }
    void SetStack(std::vector<Handle<Camera>> overlays);

    /// The texture to which a base camera draws, or null for the screen.
    const Ref<RenderTexture>& TargetTexture() const { return targetTexture; }
    void SetTargetTexture(Ref<RenderTexture> value);
    Rect PixelRect() const;
    float PixelWidth() const { return PixelRect().width; }
    float PixelHeight() const { return PixelRect().height; }
    float Aspect() const { return PixelWidth() / PixelHeight(); }
    /// Returns the height that the camera sees at a distance, in world units.
    float ViewHeightAt(float distance) const;

    Vector3 WorldToScreenPoint(Vector3 world) const { return ViewportToScreenPoint(WorldToViewportPoint(world)); }
    Vector3 ScreenToWorldPoint(Vector3 screen) const { return ViewportToWorldPoint(ScreenToViewportPoint(screen)); }
    Vector3 WorldToViewportPoint(Vector3 world) const;
    Vector3 ViewportToWorldPoint(Vector3 point) const;
    Vector3 ScreenToViewportPoint(Vector3 screen) const;
    Vector3 ViewportToScreenPoint(Vector3 point) const;
    /// Returns the ray that begins at the near plane and goes through this screen point.
    Ray ScreenPointToRay(Vector2 screen) const;
    Ray ViewportPointToRay(Vector2 point) const;

    /// Converts from world space to the camera's own space. The scale of the camera's node has no effect.
    Affine WorldToView() const;
    /// Converts from the camera's own space to (x, y, w). The screen point is (x / w, y / w).
    Affine ViewToScreen() const;

    static void Describe(Fields<Camera>& fields);

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    /// Returns the camera whose target and viewport this camera uses. For an overlay camera, this is the base camera
    /// that has it in its stack. Otherwise, it is the camera itself.
    const Camera& Base() const;

    bool orthographic = false;
    float orthographicSize = 5;
    float fieldOfView = 60;
    float nearClipPlane = 0.3f;
    float farClipPlane = 1000;
    /// Base cameras with a greater depth draw later.
    float depth = 0;
    uint32_t cullingMask = Layers::allMask;
    Color backgroundColor = Color::Black();
    CameraRenderType renderType = CameraRenderType::Base;
    std::vector<Handle<Camera>> stack;
    Ref<RenderTexture> targetTexture;
    Rect viewport{0, 0, 1, 1};
};

} // namespace Engine
