#pragma once

#include "engine/camera/geometry.h"
#include "engine/render/mesh_builder.h"
#include "engine/scene/component.h"

namespace Engine {

class Camera;
class Material;

/// Something in the world that cameras draw, by sorting layer, then order, then from far to near.
/// A subclass calls `InvalidatePicture`, or uses `ChangeVisibly`, when its mesh would differ.
class Renderer : public Component {
public:
    Renderer();
    ~Renderer() override;

    /// In the order of enabling.
    static const std::vector<Handle<Renderer>>& AllEnabled();

    int SortingLayer() const { return sortingLayer; }
    void SetSortingLayer(int value) { ChangeVisibly(sortingLayer, value); }
    int SortingOrder() const { return sortingOrder; }
    void SetSortingOrder(int value) { ChangeVisibly(sortingOrder, value); }

    /// May be null, and may be shared with other renderers.
    const Ref<Material>& SharedMaterial() const { return material; }
    void SetSharedMaterial(Ref<Material> value);
    /// Its own, copied from the shared one on first use.
    const Ref<Material>& OwnMaterial();
    /// Properties that count in place of the material's; null for none. Setting copies them.
    const Ref<Material>& PropertyBlock() const { return propertyBlock; }
    void SetPropertyBlock(Ref<Material> value);

    /// In its node's space. The mesh comes empty, with the material's main texture in use.
    virtual void FillMesh(MeshBuilder& mesh, const Camera& camera) = 0;
    /// What its mesh lies in, so that a camera can pass over it; nothing when that is not known.
    virtual std::optional<Bounds> LocalBounds() const { return std::nullopt; }
    /// Of no size when the local ones are not known.
    Bounds WorldBounds() const;

    static void Describe(Fields<Renderer>& fields);

protected:
    /// An override calls these.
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
