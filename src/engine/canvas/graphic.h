#pragma once

#include "engine/canvas/ui_component.h"
#include "engine/frame/deadline.h"
#include "engine/render/mesh_builder.h"

namespace Engine {

class Material;

/// A component that changes the mesh of the graphic on its node, each time the mesh is built.
class IMeshModifier {
public:
    virtual ~IMeshModifier() = default;

    virtual void ModifyMesh(MeshBuilder& mesh) = 0;
};

/// A component that can prevent pointers from hitting its node and all nodes beneath it in the scene tree.
class IRaycastFilter {
public:
    virtual ~IRaycastFilter() = default;

    virtual bool IsRaycastLocationValid(Vector2 screenPoint, const Handle<Camera>& camera) const = 0;
};

/// A component that a canvas draws and that pointers can hit. If a node has several graphics, only the first one is
/// drawn. If a subclass overrides a function such as `OnEnable`, it must also call the function of this class.
class Graphic : public UIComponent {
public:
    Graphic();
    ~Graphic() override;

    /// The colour of the mesh's vertices. Changing it rebuilds the mesh, unlike `SetTint`.
    Color GetColor() const { return color; }
    virtual void SetColor(Color value);
    float Alpha() const { return color.a; }
    void SetAlpha(float alpha) { SetColor(color.WithAlpha(alpha)); }

    /// The colour by which the colours of the mesh are multiplied when it is drawn. Controls use the tint to show their
    /// state. Changing it doesn't rebuild the mesh.
    Color Tint() const { return tint; }
    void SetTint(Color value);
    /// Changes the tint gradually, and ends any earlier fade.
    void CrossFadeColor(Color target, float seconds, TimeBase base = TimeBase::Real);
    void CrossFadeAlpha(float alpha, float seconds, TimeBase base = TimeBase::Real);

    /// The material with which the graphic is drawn. Null for no special effects.
    const Ref<Material>& GetMaterial() const { return material; }
    void SetMaterial(Ref<Material> value);

    bool IsRaycastTarget() const { return raycastTarget; }
    void SetRaycastTarget(bool value) { raycastTarget = value; }
    /// The distance on each side between the rectangle and the smaller area that pointers can hit. If a distance is
    /// negative, the area extends beyond the rectangle.
    const RectOffset& RaycastPadding() const { return raycastPadding; }

    virtual void SetVerticesDirty();
    void SetAllDirty();
    using UIComponent::SetLayoutDirty;

    bool IsMeshDirty() const { return isMeshDirty; }
    /// Returns the mesh. If it is dirty, it is rebuilt first.
    const MeshBuilder& Mesh();

    /// The rectangle of the graphic, in the space of its node.
    const Rect& LocalRect() const { return GetRectTransform().LocalRect(); }
    /// The `Canvas::ScaleFactor` of the graphic's canvas. The mesh is rebuilt when this changes.
    float CanvasPixelsPerUnit() const;

    static void Describe(Fields<Graphic>& fields);

protected:
    /// Adds triangles to the mesh, which is empty and already uses `MainTexture`. By default, this adds one quad that
    /// covers the rectangle.
    virtual void FillMesh(MeshBuilder& mesh);
    virtual Ref<Texture> MainTexture() const { return nullptr; }

    void OnEnable() override;
    void OnDisable() override;
    void OnParentChanged() override;
    void OnRectChanged() override;
    void OnCanvasChanged() override;

    /// Sets a field on which the mesh depends. If the value differs from the old one, this marks the mesh as dirty and
    /// returns true.
    template <class T>
    bool ChangeMesh(T& field, std::type_identity_t<T> value) {
        if (field == value)
            return false;
        field = std::move(value);
        SetVerticesDirty();
        return true;
    }

private:
    Routine Fade(Color target, float seconds, TimeBase base);

    Color color = Color::White();
    Color tint = Color::White();
    Ref<Material> material;
    bool raycastTarget = true;
    RectOffset raycastPadding;

    MeshBuilder builtMesh;
    bool isMeshDirty = true;
    Ref<RunningRoutine> fade;
    Color fadeTarget;
};

} // namespace Engine
