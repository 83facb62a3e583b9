#include "engine/render/renderer.h"

#include "engine/render/material.h"
#include "runtime/fields.h"

namespace Engine {
namespace {

/// All enabled renderers. Disabling one only sets its entry to null, and the null entries are removed together later.
/// Removing each of them at once would make it slow to unload a large scene.
std::vector<Handle<Renderer>> enabledRenderers;
size_t gapCount = 0;

} // namespace

Renderer::Renderer() = default;
Renderer::~Renderer() = default;

const std::vector<Handle<Renderer>>& Renderer::AllEnabled() {
    const bool hasGaps = std::exchange(gapCount, 0) > 0;
    if (hasGaps) {
        std::erase(enabledRenderers, nullptr);
        for (size_t i = 0; i < enabledRenderers.size(); ++i)
            enabledRenderers[i]->placeInList = i;
    }
    return enabledRenderers;
}

void Renderer::SetSharedMaterial(Ref<Material> value) {
    if (SetAndRedraw(material, std::move(value)))
        ownsMaterial = false;
}

const Ref<Material>& Renderer::OwnMaterial() {
    if (!std::exchange(ownsMaterial, true))
        material = material ? material->Clone() : New<Material>();
    return material;
}

void Renderer::SetPropertyBlock(Ref<Material> value) {
    SetAndRedraw(propertyBlock, value ? value->Clone() : nullptr);
}

Bounds Renderer::WorldBounds() const {
    const Bounds local = LocalBounds().value_or(Bounds());
    const Affine& toWorld = Node().LocalToWorld();
    const auto absolute = [](Vector3 v) { return Vector3::Max(v, -v); };
    // `Bounds` can't be rotated. So these are large enough to contain the rotated box.
    return {toWorld.MapPoint(local.center), absolute(toWorld.xAxis * local.extents.x) +
                                                absolute(toWorld.yAxis * local.extents.y) +
                                                absolute(toWorld.zAxis * local.extents.z)};
}

void Renderer::OnEnable() {
    // `AllEnabled` removes the null entries. Otherwise, the list could grow without end while nobody reads it.
    if (gapCount > enabledRenderers.size() / 2)
        AllEnabled();
    placeInList = enabledRenderers.size();
    enabledRenderers.emplace_back(this);
}

void Renderer::OnDisable() {
    enabledRenderers.at(placeInList) = nullptr;
    ++gapCount;
}

void Renderer::Describe(Fields<Renderer>& fields) {
    fields.Add("sortingLayer", &Renderer::sortingLayer)
        .Add("sortingOrder", &Renderer::sortingOrder)
        .Add("material", &Renderer::material);
}

} // namespace Engine
