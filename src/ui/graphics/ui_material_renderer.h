#pragma once

#include "engine/canvas/rect_mask.h"

namespace Engine {
class Material;
class Renderer;
} // namespace Engine

namespace Nuvo {

/// Has the masks above it clip world renderers that stand among the interface, and greys or overlays
/// them. It touches only the properties that their materials have.
class UIMaterialRenderer : public Component, public IClippable {
public:
    static constexpr const char* overlayProperty = "_OverlayAmount";

    bool Clipping() const { return clipping; }
    /// Switching it off does not leave the present mask.
    void SetClipping(bool value);

    /// From 0 to 1.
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
    /// Those on its node, unless data names some.
    std::vector<Handle<Renderer>> renderers;
    float grayscaleAmount = 0;
    float overlayAmount = 0;
    Handle<RectMask> parentMask;
    bool subscribed = false;
};

} // namespace Nuvo
