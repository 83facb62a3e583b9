#pragma once

#include "engine/scene/component.h"

namespace Engine {

/// Copies a node with everything beneath it. The copy is added under `parent`, or to the active scene if there is no
/// parent. The original can be a template or a node in a scene.
///
/// Copies the fields that the components list in `Describe`. References to objects within the original become
/// references to their copies. Throws `InvalidOperationError` if the type of a component isn't registered.
Handle<SceneNode> Instantiate(const SceneNode& original, Handle<SceneNode> parent = nullptr,
                              Keep keptTransform = Keep::Local);

/// Adds a tree of nodes to `parent`, or to the active scene if there is no parent. The tree must not be in a scene yet.
/// Then runs the functions that were added with `TypeRegistry::Wire`, and the lifecycle functions of the components.
Handle<SceneNode> AddToScene(Ref<SceneNode> tree, Handle<SceneNode> parent, Keep keptTransform = Keep::Local);

/// Adds a component of the same type to `target`, and then copies the fields. If a field refers to a node, a component
/// or an asset, the copy refers to the same one.
Handle<Component> CopyComponent(const Component& original, SceneNode& target);
/// Copies the fields from one component to another of the same type. If a field refers to a node, a component or an
/// asset, the copy refers to the same one.
void CopyFields(const Component& original, Component& target);

namespace Detail {

Handle<Component> InstantiateNodeOf(const Component& original, Handle<SceneNode> parent, Keep keptTransform);
void WireTree(const SceneNode& tree);

} // namespace Detail

/// Copies the node of a component with everything beneath it, and returns the copy of this component.
template <std::derived_from<Component> T>
Handle<T> Instantiate(const T& original, Handle<SceneNode> parent = nullptr, Keep keptTransform = Keep::Local) {
    return Detail::InstantiateNodeOf(original, std::move(parent), keptTransform).template As<T>();
}

} // namespace Engine
