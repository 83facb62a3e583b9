#pragma once

#include "engine/camera/geometry.h"
#include "engine/render/mesh_builder.h"
#include "engine/scene/component.h"

namespace Engine {

class Camera;
class Material;

/// Base of the components that cameras draw in the world without a canvas. The drawing order is by sorting layer, then
/// by sorting order, then from far to near.
class Renderer : public Component {
public:
    Renderer();
    ~Renderer() override;

    /// Returns all enabled renderers, in the order in which they were enabled.
    static const std::vector<Handle<Renderer>>& AllEnabled();

    int SortingLayer() const { return sortingLayer; }
    void SetSortingLayer(int value) { SetAndRedraw(sortingLayer, value); }
    int SortingOrder() const { return sortingOrder; }
    void SetSortingOrder(int value) { SetAndRedraw(sortingOrder, value); }

    /// Returns the material. It may be null, and other renderers may use it as well.
    const Ref<Material>& SharedMaterial() const { return material; }
    void SetSharedMaterial(Ref<Material> value);
    /// Returns a material that only this renderer uses. If the current material is shared, this first replaces it with
    /// a copy.
    const Ref<Material>& OwnMaterial();
    /// Returns the properties that replace those of the material, or null. `SetPropertyBlock` stores a copy.
    const Ref<Material>& PropertyBlock() const { return propertyBlock; }
    void SetPropertyBlock(Ref<Material> value);

    /// Adds the renderer's triangles to `mesh`, in the space of its node. The mesh is empty at first, and uses the main
    /// texture of the material.
    virtual void FillMesh(MeshBuilder& mesh, const Camera& camera) = 0;
    /// Returns the bounds of the mesh, so that a camera can skip a renderer that it doesn't see. Null if they are
    /// unknown.
    virtual std::optional<Bounds> LocalBounds() const { return std::nullopt; }
    /// Returns the bounds in world space. Their size is 0 if `LocalBounds` returns null.
    Bounds WorldBounds() const;

    static void Describe(Fields<Renderer>& fields);

protected:
    /// Overrides of this function and the next one must also call the function of this class.
    void OnEnable() override;
    void OnDisable() override;

private:
    int sortingLayer = 0;
    int sortingOrder = 0;
    Ref<Material> material;
    bool ownsMaterial = false;
    Ref<Material> propertyBlock;
    size_t placeInList = 0;
};

} // namespace Engine
