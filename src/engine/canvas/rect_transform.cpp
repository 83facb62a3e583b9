/*
 * Turns anchors, pivot, anchored position and size delta into the node's local position and its
 * rectangle. The setters change these fields and call `Refresh`, which computes both from the
 * parent's rectangle. If the rectangle changes, the children are refreshed in turn, and then the
 * layout and the listeners are told. `OnMoved` works the other way: it derives the anchored
 * position from a place that other code gave the node. `knownPosition` links the two directions,
 * so that a move made by `Refresh` isn't mistaken for a foreign one.
 */
#include "engine/canvas/rect_transform.h"

#include "engine/camera/camera.h"
#include "engine/canvas/ui_component.h"
#include "engine/layout/layout_rebuilder.h"

namespace Engine {

RectTransform* RectTransform::Of(const SceneNode& node) {
    for (const Ref<Component>& component : node.Components()) {
        if (auto* found = dynamic_cast<RectTransform*>(component.Get()))
            return found;
    }
    return nullptr;
}

Handle<RectTransform> RectTransform::Create(std::string name, Handle<SceneNode> parent) {
    return SceneNode::Create(std::move(name), std::move(parent))->AddComponent<RectTransform>();
}

RectTransform* RectTransform::ParentRect() const {
    const SceneNode* parent = isAttached ? Node().NodeAbove() : nullptr;
    return parent ? Of(*parent) : nullptr;
}

void RectTransform::SetAnchors(Vector2 min, Vector2 max) {
    anchorMin = min;
    anchorMax = max;
    Refresh();
}

void RectTransform::SetPivot(Vector2 value) {
    pivot = value;
    Refresh();
}

void RectTransform::SetAnchoredPosition(Vector2 value) {
    anchoredPosition = value;
    Refresh();
}

void RectTransform::SetAnchoredPosition3D(Vector3 value) {
    SetAnchoredPosition(value.XY());
    // `Refresh` keeps the old depth, so `z` is set here. Using `knownPosition`, which `Refresh`
    // has just updated, keeps `OnMoved` from seeing a sideways move.
    Node().SetLocalPosition(Vector3::FromXY(knownPosition, value.z));
}

void RectTransform::SetSizeDelta(Vector2 value) {
    sizeDelta = value;
    Refresh();
}

void RectTransform::SetOffsets(Vector2 min, Vector2 max) {
    sizeDelta = max - min;
    // For a parent 200 wide with anchors 0 and 1, offsets of 10 and -30 give a size delta of -40.
    // With a pivot of 0.5, the anchored position is 10 - 20 = -10.
    anchoredPosition = min + sizeDelta.Scaled(pivot);
    Refresh();
}

void RectTransform::SetSizeWithCurrentAnchors(int axis, float size) {
    // This reverses the size formula in `Refresh`. If the parent is 400 wide and the anchors are
    // 0.25 and 0.75, they are 200 apart, so a size of 150 needs a delta of -50.
    sizeDelta[axis] = size - ParentArea().Size()[axis] * (anchorMax[axis] - anchorMin[axis]);
    Refresh();
}

void RectTransform::SetInsetAndSizeFromParentEdge(RectEdge edge, float inset, float size) {
    const int axis = edge == RectEdge::Top || edge == RectEdge::Bottom ? 1 : 0;
    const bool isFar = edge == RectEdge::Top || edge == RectEdge::Right;
    const float anchor = isFar ? 1 : 0;
    // The position is that of the pivot, so the part of the size between pivot and edge is added
    // to the inset. At the right edge, an inset of 10, a size of 100 and a pivot of 0.25 give -10
    // - 75 = -85.
    const float position = isFar ? -inset - size * (1 - pivot[axis]) : inset + size * pivot[axis];
    const bool isUnchanged = anchorMin[axis] == anchor && anchorMax[axis] == anchor && sizeDelta[axis] == size &&
                             anchoredPosition[axis] == position;
    if (isUnchanged)
        return;
    // Along this axis, the anchors are at the same place, so `sizeDelta` is the whole size.
    anchorMin[axis] = anchorMax[axis] = anchor;
    sizeDelta[axis] = size;
    anchoredPosition[axis] = position;
    Refresh();
}

std::array<Vector3, 4> RectTransform::LocalCorners() const {
    return {{{rect.x, rect.y}, {rect.x, rect.YMax()}, {rect.XMax(), rect.YMax()}, {rect.XMax(), rect.y}}};
}

std::array<Vector3, 4> RectTransform::WorldCorners() const {
    std::array<Vector3, 4> corners = LocalCorners();
    for (Vector3& corner : corners)
        corner = Node().TransformPoint(corner);
    return corners;
}

Vector2 RectTransform::WorldToScreenPoint(Vector3 world, const Handle<Camera>& camera) {
    return (camera ? camera->WorldToScreenPoint(world) : world).XY();
}

std::optional<Vector3> RectTransform::ScreenPointToWorld(Vector2 screen, const Handle<Camera>& camera) const {
    // An overlay has no camera, and its world coordinates are screen pixels. So the ray begins at this distance in
    // front of the node.
    constexpr float overlayDistance = 1000;
    const Vector3 position = Node().Position();
    const Ray ray = camera ? camera->ScreenPointToRay(screen)
                           : Ray{Vector3::FromXY(screen, position.z - overlayDistance), Vector3::Forward()};
    const std::optional<float> distance = Plane::Through(position, Node().Forward()).Raycast(ray);
    return distance ? std::optional(ray.GetPoint(*distance)) : std::nullopt;
}

std::optional<Vector2> RectTransform::ScreenPointToLocal(Vector2 screen, const Handle<Camera>& camera) const {
    const std::optional<Vector3> world = ScreenPointToWorld(screen, camera);
    return world ? std::optional(Node().InverseTransformPoint(*world).XY()) : std::nullopt;
}

bool RectTransform::ContainsScreenPoint(Vector2 screen, const Handle<Camera>& camera, RectOffset padding) const {
    const Affine& toWorld = Node().LocalToWorld();
    // An axis scaled to zero leaves no area to hit, and the way back from world to local
    // coordinates would be undefined.
    if (toWorld.xAxis == Vector3() || toWorld.yAxis == Vector3())
        return false;
    const std::optional<Vector2> local = ScreenPointToLocal(screen, camera);
    return local && padding.Shrink(rect).Contains(*local);
}

const NodeRoles& RectTransform::ComponentsByRole() const {
    const SceneNode& owner = Node();
    const uint32_t currentVersion = owner.ComponentVersion();
    // The roles contain raw pointers, so they are gathered again when the component version
    // differs. Callers get a reference to the cache, whose content a later call can replace.
    if (std::exchange(rolesVersion, currentVersion) != currentVersion)
        roles = NodeRoles::Of(owner);
    return roles;
}

void RectTransform::OnAttached() {
    isAttached = true;
    // The node may have been moved before it got this rectangle. It then stays where it is if the parent's pivot is in
    // the middle, because the anchors are still there.
    const bool hasNoPositionYet = anchoredPosition == Vector2();
    if (hasNoPositionYet)
        anchoredPosition = Node().LocalPosition().XY();
    Refresh();
    // `Refresh` passes on to the children only if the rectangle changes, and one of the default
    // size doesn't. The children still need this call, because until now they had no parent
    // rectangle.
    RefreshChildren();
}

void RectTransform::OnMoved() {
    const Vector2 position = Node().LocalPosition().XY();
    // After a move by `Refresh` the positions are equal, so nothing is recomputed. A change of
    // depth alone is ignored, too.
    const bool hasMoved = std::exchange(knownPosition, position) != position;
    if (hasMoved)
        anchoredPosition = position - AnchorPoint(ParentArea());
}

// With any other value of `keptTransform`, the anchored position stays as it was, and `Refresh`
// moves the node to that place relative to the new parent's anchors.
void RectTransform::OnPlaced(Keep keptTransform) {
    // If the node has kept its place in the world, its position relative to the anchors may have changed.
    if (keptTransform == Keep::World)
        anchoredPosition = Node().LocalPosition().XY() - AnchorPoint(ParentArea());
    Refresh();
}

void RectTransform::OnEnable() {
    // The short keys are only needed while the fields are read.
    shorthand.reset();
    LayoutRebuilder::MarkForRebuild(*this);
}

void RectTransform::OnDisable() {
    LayoutRebuilder::MarkForRebuild(*this);
}

void RectTransform::OnParentChanged() {
    LayoutRebuilder::MarkForRebuild(*this);
}

Rect RectTransform::ParentArea() const {
    const RectTransform* parent = ParentRect();
    return parent ? parent->rect : Rect();
}

Vector2 RectTransform::AnchorPoint(const Rect& parentArea) const {
    // Anchors of 0.2 and 0.6 with a pivot of 0.25 give the fraction 0.3. In a parent that reaches
    // from -100 to 100, this is the point -40.
    return parentArea.Min() + parentArea.Size().Scaled(anchorMin + (anchorMax - anchorMin).Scaled(pivot));
}

void RectTransform::Refresh() {
    if (!isAttached)
        return;
    const Rect area = ParentArea();
    // `OnMoved` compares this position, so it notices when other code moves the node.
    knownPosition = AnchorPoint(area) + anchoredPosition;
    Node().SetLocalPosition(Vector3::FromXY(knownPosition, Node().LocalPosition().z));

    const Vector2 size = area.Size().Scaled(anchorMax - anchorMin) + sizeDelta;
    // The pivot is the origin, so a width of 160 with a pivot of 0.25 begins at -40.
    const Rect resized{-size.x * pivot.x, -size.y * pivot.y, size.x, size.y};
    // A mere move ends here. The children are placed relative to this node's rectangle, which is
    // still the same.
    const bool hasChanged = std::exchange(rect, resized) != resized;
    if (!hasChanged)
        return;
    InvalidatePicture();
    // The children come before the announcement, so listeners of this node find the nodes beneath
    // already resized.
    RefreshChildren();
    AnnounceResize();
}

void RectTransform::RefreshChildren() {
    // Refreshing a child can run listeners with arbitrary effects, so this reference keeps the
    // node alive during the loop. The count is read anew each time for the same reason.
    const Ref<SceneNode> owner = &Node();
    for (int i = 0; i < owner->ChildCount(); ++i) {
        if (RectTransform* child = Of(owner->Child(i)))
            child->Refresh();
    }
}

void RectTransform::AnnounceResize() {
    // Listeners of the children have possibly run by now, and may have destroyed or deactivated
    // this node.
    if (IsDestroyed() || !Node().IsActiveInHierarchy())
        return;
    LayoutRebuilder::MarkForRebuild(*this);
    LayoutRebuilder::RunListeners([this] { UIComponent::Announce(*this, &UIComponent::OnRectChanged); });
}

} // namespace Engine
