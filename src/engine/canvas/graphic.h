#pragma once

#include "engine/canvas/ui_component.h"
#include "engine/frame/deadline.h"
#include "engine/render/mesh_builder.h"

namespace Engine {

class Material;

/// A component that reworks the mesh of the graphic on its node.
class IMeshModifier {
public:
    virtual ~IMeshModifier() = default;

    virtual void ModifyMesh(MeshBuilder& mesh) = 0;
};

/// A component that can refuse pointer hits on its node and on everything beneath it.
class IRaycastFilter {
public:
    virtual ~IRaycastFilter() = default;

    virtual bool IsRaycastLocationValid(Vector2 screenPoint, const Handle<Camera>& camera) const = 0;
};

/// Something that a canvas draws and that pointers can hit; a node has at most one. Its mesh is
/// built when it is dirty and can be seen. An override of a hook calls the one here.
class Graphic : public UIComponent {
public:
    Graphic();
    ~Graphic() override;

    /// The colour of its vertices.
    Color GetColor() const { return color; }
    virtual void SetColor(Color value);
    float Alpha() const { return color.a; }
    void SetAlpha(float alpha) { SetColor(color.WithAlpha(alpha)); }

    /// Multiplies the mesh as it is drawn, without a rebuild. Controls show their state with it.
    Color Tint() const { return tint; }
    void SetTint(Color value);
    /// Moves the tint, ending any earlier fade.
    void CrossFadeColor(Color target, float seconds, TimeBase base = TimeBase::Real);
    void CrossFadeAlpha(float alpha, float seconds, TimeBase base = TimeBase::Real);

    /// Null draws it plainly.
    const Ref<Material>& GetMaterial() const { return material; }
    void SetMaterial(Ref<Material> value);

    bool IsRaycastTarget() const { return raycastTarget; }
    void SetRaycastTarget(bool value) { raycastTarget = value; }
    /// Negative sides widen the area that can be hit.
    const RectOffset& RaycastPadding() const { return raycastPadding; }

    virtual void SetVerticesDirty();
    void SetAllDirty();
    using UIComponent::SetLayoutDirty;

    bool IsMeshDirty() const { return isMeshDirty; }
    /// Rebuilds it first if it is dirty.
    const MeshBuilder& Mesh();

    /// The rectangle to fill.
    const Rect& LocalRect() const { return GetRectTransform().LocalRect(); }
    /// How many screen pixels a unit of its canvas takes; the mesh is rebuilt when that changes.
    float CanvasPixelsPerUnit() const;

    static void Describe(Fields<Graphic>& fields);

protected:
    /// The mesh comes empty, with `MainTexture` in use. By default, a quad over the rectangle.
    virtual void FillMesh(MeshBuilder& mesh);
    virtual Ref<Texture> MainTexture() const { return nullptr; }

    void OnEnable() override;
    void OnDisable() override;
    void OnParentChanged() override;
    void OnRectChanged() override;
    void OnCanvasChanged() override;

    /// Stores a value that the mesh depends on. Returns whether it differed.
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
