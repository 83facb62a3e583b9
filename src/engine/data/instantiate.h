#pragma once

#include "engine/scene/component.h"

namespace Engine {

/// Copies a template or a live subtree under `parent`, or without one into the active scene.
///
/// The fields that the components list are copied; references into the subtree then lead to the
/// copies, and all others stay. Creation hooks run last, parents before children. Every component
/// must be of a registered type.
Handle<SceneNode> Instantiate(const SceneNode& original, Handle<SceneNode> parent = nullptr, Keep keep = Keep::Local);

/// Puts a tree that is in no scene yet in its place, wires it, and lets its creation hooks run.
Handle<SceneNode> Launch(Ref<SceneNode> tree, Handle<SceneNode> parent, Keep keep = Keep::Local);

/// Adds a component of the same type to `target`, then copies the fields, references as they are.
Handle<Component> CopyComponent(const Component& original, SceneNode& target);
/// The same between two components that are of one type.
void CopyFields(const Component& original, Component& target);

namespace Detail {

Handle<Component> InstantiateNodeOf(const Component& original, Handle<SceneNode> parent, Keep keep);
void WireTree(const SceneNode& tree);

} // namespace Detail

/// Copies the component's whole node and returns the copy of that component.
template <std::derived_from<Component> T>
Handle<T> Instantiate(const T& original, Handle<SceneNode> parent = nullptr, Keep keep = Keep::Local) {
    return Detail::InstantiateNodeOf(original, std::move(parent), keep).template As<T>();
}

} // namespace Engine
