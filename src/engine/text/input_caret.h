#pragma once

#include "engine/canvas/graphic.h"
#include "engine/layout/layout_interfaces.h"

namespace Engine {

/// Draws an input field's caret or selection, on a node of its own directly behind the label.
class InputCaret final : public Graphic, public ILayoutIgnorer {
public:
    static Handle<InputCaret> Create(std::string name, SceneNode& label);

    /// Lays its node over the label's, in whose space the boxes are.
    void Cover(const RectTransform& label);
    const std::vector<Rect>& Boxes() const { return boxes; }
    void SetBoxes(std::vector<Rect> value) { ChangeMesh(boxes, std::move(value)); }

    bool IgnoresLayout() const override { return true; }

protected:
    void FillMesh(MeshBuilder& mesh) override;

private:
    std::vector<Rect> boxes;
};

} // namespace Engine
