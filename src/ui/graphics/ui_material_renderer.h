#pragma once

#include "engine/canvas/rect_mask.h"

namespace Engine {
class Material;
class Renderer;
} // namespace Engine

namespace Nuvo {

/// For objects of the scene that are placed inside a view. Lets the view's masks also cut off these objects, and can
/// turn them grey. Their materials need the properties `_ClipRect` and `_GrayscaleAmount` for this.
class UIMaterialRenderer : public Component, public IClippable {
public:
    static constexpr const char* overlayProperty = "_OverlayAmount";

    bool Clipping() const { return clipping; }
    /// Sets whether the view's masks cut off the renderers. Turning this off has no effect on the current mask, which
    /// still cuts them off. It only prevents other masks from doing so later.
    void SetClipping(bool value);

    /// In this and the next function, `amount` is from 0 to 1. The overlay isn't drawn, because the engine has no
    /// shaders.
    void SetGrayscaleAmount(float amount);
    void SetOverlayAmount(float amount);

    void SetClipRect(const Rect& clipRect, bool isValid) override;
    void RecalculateClipping() override;

    static void Describe(Fields<UIMaterialRenderer>& fields);

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnParentChanged() override { RecalculateClipping(); }

private:
    void UpdateMask();
    void StopClipping() const;
    void ApplyFloat(const char* property, float value) const;
    std::vector<Ref<Material>> MaterialsWith(const char* property) const;

    bool clipping = true;
    /// The renderers to control. If the XML names none, they are those on this component's node.
    std::vector<Handle<Renderer>> renderers;
    float grayscaleAmount = 0;
    float overlayAmount = 0;
    Handle<RectMask> parentMask;
    bool followsMasks = false;
};

} // namespace Nuvo
