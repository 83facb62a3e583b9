#pragma once

#include "ui/widgets/widget.h"

namespace Engine {
class Graphic;
class Material;
} // namespace Engine

namespace Nuvo {

/// Draws a graphic with another material while a condition holds.
class MaterialSwapWidget : public Widget {
public:
    void Setup(const ValueList& arguments = {}) override;

    static void Describe(Fields<MaterialSwapWidget>& fields);
    static void Wire(MaterialSwapWidget& widget);

    /// With the old material and the new one, which may be the same.
    SceneEvent<Ref<Material>, Ref<Material>> onMaterialUpdated{this};

protected:
    void OnCreate() override;

private:
    void UpdateMaterial();

    WidgetConditionDataKey materialDataKey;
    Handle<Graphic> graphic;
    Ref<Material> swapMaterial;
    Ref<Material> originalMaterial;
};

} // namespace Nuvo
