#pragma once

#include "engine/scene/component.h"

namespace Engine {
class Material;
class Renderer;
} // namespace Engine

namespace Nuvo {

/// Fades a renderer by giving it a transparent material for as long as it is not opaque.
class AlphaMaterialController final : public Component {
public:
    void SetAlpha(float alpha);

    static void Describe(Fields<AlphaMaterialController>& fields);

    /// The one on its own node, unless another is given.
    Handle<Renderer> materialRenderer;
    /// Without one, the renderer's own material is faded.
    Ref<Material> alphaMaterial;

protected:
    void OnCreate() override { Prepare(); }

private:
    void Prepare();

    Ref<Material> defaultMaterial;
    Ref<Material> alphaMaterialPropertyBlock;
};

/// Fades several renderers as one.
class AlphaMaterialGroup final : public Component {
public:
    void SetAlpha(float alpha);

    static void Describe(Fields<AlphaMaterialGroup>& fields);
    static void Wire(AlphaMaterialGroup& group);

    /// Unless data names some, all beneath it.
    std::vector<Handle<AlphaMaterialController>> alphaMaterialControllers;
};

} // namespace Nuvo
