#pragma once

#include "ui/widgets/widget.h"

namespace Engine {
class Graphic;
class Material;
} // namespace Engine

namespace Nuvo {

/// Draws a graphic with another material while a condition is true.
class MaterialSwapWidget : public Widget {
public:
    void Setup(const ListRef& arguments = {}) override;

    static void Describe(Fields<MaterialSwapWidget>& fields);
    static void Wire(MaterialSwapWidget& widget);

    /// Invoked with the old and the new material after each update, even if they are the same.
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
