#pragma once

#include "engine/scene/component.h"

namespace Engine {
class Material;
class Renderer;
} // namespace Engine

namespace Nuvo {

/// Sets the opacity of a renderer. The renderer uses a transparent material for as long as it isn't fully opaque.
class AlphaMaterialController final : public Component {
public:
    void SetAlpha(float alpha);

    static void Describe(Fields<AlphaMaterialController>& fields);

    /// Null stands for the renderer on this component's node.
    Handle<Renderer> materialRenderer;
    /// The material that the renderer uses while it isn't fully opaque. If this is null, the renderer keeps its own
    /// material.
    Ref<Material> alphaMaterial;

protected:
    void OnCreate() override { Prepare(); }

private:
    void Prepare();

    Ref<Material> defaultMaterial;
    Ref<Material> alphaMaterialPropertyBlock;
};

/// Sets the opacity of several renderers at once.
class AlphaMaterialGroup final : public Component {
public:
    void SetAlpha(float alpha);

    static void Describe(Fields<AlphaMaterialGroup>& fields);
    static void Wire(AlphaMaterialGroup& group);

    /// The components that each set the opacity of one renderer. If the XML names none, these are all
    /// `AlphaMaterialController`s on this node and beneath it.
    std::vector<Handle<AlphaMaterialController>> alphaMaterialControllers;
};

} // namespace Nuvo
