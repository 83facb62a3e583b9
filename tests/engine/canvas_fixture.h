#pragma once

#include "engine/canvas/rect_transform.h"
#include "engine/math/color.h"
#include "tests/engine/data_fixture.h"

namespace Engine {

/// A running engine and a tree of nodes, which the test writes as XML.
class CanvasTest : public DataTest {
protected:
    /// Creates the tree, with `content` in its root node, and runs a frame.
    void Show(const std::string& content);

    /// Returns the first node with this name. Throws if there is none.
    SceneNode& NodeNamed(std::string_view name) const;
    template <class T>
    T& Get(std::string_view name) const {
        return *NodeNamed(name).GetComponent<T>();
    }

    /// Returns a node's rectangle, measured from the top left corner of its parent.
    Rect PlaceOf(std::string_view name) const;

    Handle<SceneNode> root;
};

MATCHER_P(IsNear, expected, "") {
    return (arg - expected).Magnitude() < 0.01f;
}

inline void PrintTo(const Rect& rect, std::ostream* out) {
    *out << rect.ToString();
}

inline void PrintTo(const Color32& color, std::ostream* out) {
    *out << color.ToColor().ToString();
}

} // namespace Engine
