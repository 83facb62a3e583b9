#include "ui/views/safe_area_handlers.h"

#include "engine/canvas/image.h"
#include "engine/layout/layout_group.h"
#include "foundation/logging/logging.h"
#include "runtime/fields.h"
#include "runtime/numeric.h"

namespace Nuvo {

void SafeAreaLayoutGroupPadder::ApplyMaskedSafeArea(const RectOffset& insets) {
    if (const Handle<LayoutGroup> group = layoutGroup ? layoutGroup : GetComponent<LayoutGroup>())
        return group->SetPadding(group->Padding() + insets);
    Logging::LogError(Node().Path() + "[SafeAreaLayoutGroupPadder]-This padder doesn't actually have a layout group to "
                                      "make use of! You should attach a group or delete this component.");
}

void SafeAreaLayoutGroupPadder::Describe(Fields<SafeAreaLayoutGroupPadder>& fields) {
    fields.Inherit<AbstractSafeAreaHandler>().Add("layoutGroup", &SafeAreaLayoutGroupPadder::layoutGroup);
}

void SafeAreaRectTransformBounder::ApplyMaskedSafeArea(const RectOffset& insets) {
    RectTransform& rect = GetRectTransform();
    const Vector2 lowInsets{insets.left, insets.bottom};
    const Vector2 highInsets{insets.right, insets.top};
    Vector2 position = rect.AnchoredPosition();
    Vector2 size = rect.SizeDelta();
    for (const int axis : {0, 1}) {
        // The closer an anchor is to its side of the parent, the larger is the shift by the inset on that side.
        const float shiftFromLow = (1 - rect.AnchorMin()[axis]) * lowInsets[axis];
        const float shiftFromHigh = rect.AnchorMax()[axis] * highInsets[axis];
        const bool isStretched = !Approximately(rect.AnchorMin()[axis], rect.AnchorMax()[axis]);
        if (!isStretched) {
            position[axis] += shiftFromLow - shiftFromHigh;
        } else {
            // Moves both edges of the rectangle inwards, each by its inset. This is exact if the anchors are 0 and 1,
            // because the shifts are then the whole insets. The position is that of the pivot between the two edges.
            position[axis] += shiftFromLow * (1 - rect.Pivot()[axis]) - shiftFromHigh * rect.Pivot()[axis];
            size[axis] -= lowInsets[axis] + highInsets[axis];
        }
    }
    rect.SetAnchoredPosition(position);
    rect.SetSizeDelta(size);
}

void SafeAreaTransformWithBackground::ApplyMaskedSafeArea(const RectOffset& insets) {
    SafeAreaRectTransformBounder::ApplyMaskedSafeArea(insets);
    AddBar("Top Background", topBackgroundColor, AnchorPreset::StretchTop, {0, insets.top});
    AddBar("Bottom Background", bottomBackgroundColor, AnchorPreset::StretchBottom, {0, insets.bottom});
    AddBar("Left Background", leftBackgroundColor, AnchorPreset::StretchLeft, {insets.left, 0});
    AddBar("Right Background", rightBackgroundColor, AnchorPreset::StretchRight, {insets.right, 0});
}

void SafeAreaTransformWithBackground::AddBar(std::string name, Color color, AnchorPreset anchor, Vector2 sizeDelta) {
    // One of the two is always 0, because the anchors stretch the bar along that axis. The other is the thickness of
    // the bar, which is 0 on a side without an inset.
    if (sizeDelta.x <= 0 && sizeDelta.y <= 0)
        return;
    // The bar lies outside this node, so it is added to the parent.
    const Handle<RectTransform> bar = RectTransform::Create(std::move(name), Node().Parent());
    bar->SetAnchors(anchor);
    bar->SetSizeDelta(sizeDelta);
    bar->SetAnchoredPosition({});
    bar->Node().AddComponent<Image>()->SetColor(color);
}

void SafeAreaTransformWithBackground::Describe(Fields<SafeAreaTransformWithBackground>& fields) {
    fields.Inherit<AbstractSafeAreaHandler>()
        .Add("topColor", &SafeAreaTransformWithBackground::topBackgroundColor)
        .Add("bottomColor", &SafeAreaTransformWithBackground::bottomBackgroundColor)
        .Add("leftColor", &SafeAreaTransformWithBackground::leftBackgroundColor)
        .Add("rightColor", &SafeAreaTransformWithBackground::rightBackgroundColor);
}

} // namespace Nuvo
