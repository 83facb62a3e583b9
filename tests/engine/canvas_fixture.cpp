/*
 * Writes a test's nodes to a view file, instantiates it and lets tests look up nodes by name and
 * measure their rectangles.
 */
#include "tests/engine/canvas_fixture.h"

#include "engine/assets/assets.h"

namespace Engine {
namespace {

// Searches depth first, parents before children, so of several nodes with one name the earliest in
// the XML is found.
SceneNode* FindNamed(SceneNode& node, std::string_view name) {
    if (node.Name() == name)
        return &node;
    for (const Ref<SceneNode>& child : node.Children()) {
        if (SceneNode* found = FindNamed(*child, name))
            return found;
    }
    return nullptr;
}

} // namespace

void CanvasTest::Show(const std::string& content) {
    WriteData("views/shown.xml", "<Node name='root'>" + content + "</Node>");
    root = Assets::Instantiate("shown");
    // The frame lets canvases and layouts settle before the test measures them.
    RunFrames();
}

SceneNode& CanvasTest::NodeNamed(std::string_view name) const {
    if (SceneNode* found = FindNamed(*root, name))
        return *found;
    throw KeyNotFoundError("No node is named " + std::string(name));
}

// Positions count upwards from the parent's origin, so y is turned round: in a centred parent 1334
// high, a centred node 80 high gives 667 - 0 - 40 = 627.
Rect CanvasTest::PlaceOf(std::string_view name) const {
    const RectTransform& rect = Get<RectTransform>(name);
    const Rect& parent = rect.ParentRect()->LocalRect();
    const Vector2 position = rect.Node().LocalPosition().XY();
    return {position.x + rect.LocalRect().x - parent.x, parent.YMax() - position.y - rect.LocalRect().YMax(),
            rect.Width(), rect.Height()};
}

} // namespace Engine
