/*
 * Draws the boxes of an input field's caret or selection as plain quads, on a node of their own
 * that `Create` puts next to the label.
 */
#include "engine/text/input_caret.h"

namespace Engine {

Handle<InputCaret> InputCaret::Create(std::string name, SceneNode& label) {
    const Handle<InputCaret> caret =
        RectTransform::Create(std::move(name), label.Parent())->Node().AddComponent<InputCaret>();
    caret->SetRaycastTarget(false);
    caret->Node().SetLayer(label.Layer());
    // The caret is drawn directly behind the label.
    caret->Node().SetSiblingIndex(label.SiblingIndex());
    return caret;
}

// The copied anchors mean the same for both nodes because `Create` gives them the same parent. The
// values don't follow the label, so this must be called again after the label moves.
void InputCaret::CopyPlacementOf(const RectTransform& label) {
    RectTransform& rect = GetRectTransform();
    rect.SetAnchors(label.AnchorMin(), label.AnchorMax());
    rect.SetPivot(label.Pivot());
    rect.SetSizeDelta(label.SizeDelta());
    rect.SetAnchoredPosition3D(label.AnchoredPosition3D());
    Node().SetLocalRotation(label.Node().LocalRotation());
    Node().SetLocalScale(label.Node().LocalScale());
}

void InputCaret::FillMesh(MeshBuilder& mesh) {
    for (const Rect& box : boxes)
        mesh.AddQuad(box, Color32::From(GetColor()));
}

} // namespace Engine
