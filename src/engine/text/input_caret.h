#pragma once

#include "engine/canvas/graphic.h"
#include "engine/layout/layout_interfaces.h"

namespace Engine {

/// Draws the caret or the selection of an input field. Its node lies directly behind the label that shows the text.
class InputCaret final : public Graphic, public ILayoutIgnorer {
public:
    static Handle<InputCaret> Create(std::string name, SceneNode& label);

    /// Gives this node the same position and size as the label. So the caret and the selection can be drawn in the
    /// coordinates of the label.
    void CopyPlacementOf(const RectTransform& label);
    const std::vector<Rect>& Boxes() const { return boxes; }
    void SetBoxes(std::vector<Rect> value) { ChangeMesh(boxes, std::move(value)); }

    bool IgnoresLayout() const override { return true; }

protected:
    void FillMesh(MeshBuilder& mesh) override;

private:
    std::vector<Rect> boxes;
};

} // namespace Engine
