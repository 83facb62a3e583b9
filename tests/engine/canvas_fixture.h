#pragma once

#include "engine/canvas/rect_transform.h"
#include "engine/math/color.h"
#include "tests/engine/data_fixture.h"

namespace Engine {

/// An engine that shows one tree, written as XML.
class CanvasTest : public DataTest {
protected:
    /// Puts `content` into a root node, and runs a frame.
    void Show(const std::string& content);

    /// The first node of that name; throws when there is none.
    SceneNode& NodeNamed(std::string_view name) const;
    template <class T>
    T& Get(std::string_view name) const {
        return *NodeNamed(name).GetComponent<T>();
    }

    /// Where a node lies in its parent, from the top left, as layouts count.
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
