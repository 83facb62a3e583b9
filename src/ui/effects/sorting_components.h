#pragma once

#include "engine/scene/component.h"

namespace Engine {
class Renderer;
} // namespace Engine

namespace Nuvo {

/// Puts the canvas on its node into a sorting layer when it starts.
class CanvasSortingLayer : public Component {
public:
    static void Describe(Fields<CanvasSortingLayer>& fields);

    int sortingLayer = 0;

protected:
    void OnStart() override;
};

/// Gives a renderer its sorting layer and order when it starts.
class SetSortOrder : public Component {
public:
    void SetSorting();

    static void Describe(Fields<SetSortOrder>& fields);

    /// The one on its node unless another is given.
    Handle<Renderer> sortedRenderer;
    int sortingLayer = 0;
    int sortingOrder = 0;

protected:
    void OnStart() override { SetSorting(); }
};

/// Names meshes that never move beneath a root. They need no merging ahead of time, because the draw
/// list batches neighbouring meshes of one texture as it is filled.
class RuntimeMeshMerger : public Component {
public:
    static void Describe(Fields<RuntimeMeshMerger>& fields);

    /// Its own node unless another is given.
    Handle<SceneNode> combineRoot;
    std::vector<Handle<SceneNode>> meshObjects;

protected:
    void OnCreate() override;
};

} // namespace Nuvo
