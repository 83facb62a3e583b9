#pragma once

#include "engine/scene/component.h"

namespace Engine {
class Renderer;
} // namespace Engine

namespace Nuvo {

/// Sets the sorting layer of the canvas on its node.
class CanvasSortingLayer : public Component {
public:
    static void Describe(Fields<CanvasSortingLayer>& fields);

    int sortingLayer = 0;

protected:
    void OnStart() override;
};

/// Sets the sorting layer and the sorting order of a renderer.
class SetSortOrder : public Component {
public:
    void SetSorting();

    static void Describe(Fields<SetSortOrder>& fields);

    /// Null stands for the renderer on this component's node.
    Handle<Renderer> sortedRenderer;
    int sortingLayer = 0;
    int sortingOrder = 0;

protected:
    void OnStart() override { SetSorting(); }
};

/// Contains a list of meshes that never move. In spite of its name, it doesn't merge them, because the renderer already
/// draws neighbouring meshes with the same texture together.
class RuntimeMeshMerger : public Component {
public:
    static void Describe(Fields<RuntimeMeshMerger>& fields);

    /// The node that contains the `meshObjects`. If the XML doesn't set it, this is the component's own node.
    Handle<SceneNode> combineRoot;
    std::vector<Handle<SceneNode>> meshObjects;

protected:
    void OnCreate() override;
};

} // namespace Nuvo
