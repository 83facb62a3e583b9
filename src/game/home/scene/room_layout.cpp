/*
 * Sets one room apart from the others by moving, scaling and recolouring them. `RoomLayoutManager`
 * works out for each room the direction away from the focused one, and `RoomLayoutController`
 * combines it with a `RoomFocusSetting`. Each pose is derived from the resting pose stored in
 * `OnCreate`, so repeated focus changes don't add up.
 */
#include "game/home/scene/room_layout.h"

#include "engine/data/type_registry.h"
#include "engine/render/material.h"
#include "engine/render/renderer.h"
#include "engine/tween/tweens.h"
#include "runtime/fields.h"
#include "ui/views/view_manager.h"
#include "ui/views/view_manager_layer_config.h"

namespace Pellory {

void RoomFocusSetting::Describe(Fields<RoomFocusSetting>& fields) {
    fields.Add("color", &RoomFocusSetting::color)
        .Add("scale", &RoomFocusSetting::scale)
        .Add("offset", &RoomFocusSetting::offset)
        .Add("duration", &RoomFocusSetting::duration);
}

void RoomLayoutController::OnCreate() {
    restingPosition = AnchorTransform().LocalPosition();
    restingScale = AnchorTransform().LocalScale();
}

void RoomLayoutController::SetFocus(bool focus, bool animated, Vector3 awayFromFocusedRoom) {
    if (focus)
        ApplyFocusSetting(*inFocusSetting, animated, Vector3::Up());
    else
        ApplyFocusSetting(*outFocusSetting, animated, awayFromFocusedRoom);
}

/// `direction` is the direction of the setting's offset: up, or away from the focused room.
void RoomLayoutController::ApplyFocusSetting(const RoomFocusSetting& setting, bool animated, Vector3 direction) {
    SceneNode& anchor = AnchorTransform();
    // With an offset of 2, the direction (3, 0, 4) becomes (0.6, 0, 0.8) and moves the room by
    // (1.2, 0, 1.6) from its resting position.
    const Vector3 position = restingPosition + direction.Normalized() * setting.offset;
    const Vector3 scale = restingScale * setting.scale;
    // A tween that is still running would otherwise go on overwriting the new pose, even one that
    // is set without animation.
    Tweens::KillAllOf(anchor);
    if (animated) {
        // Compares with the current scale, which may lie between two settings if a tween was just
        // interrupted. `OutBack` overshoots its target slightly, so a growing room pops, while a
        // shrinking one settles smoothly. Only x is compared.
        const bool grows = scale.x > anchor.LocalScale().x;
        Tweens::MoveLocal(anchor, position, setting.duration).WithEase(Ease::InOutSine);
        Tweens::Scale(anchor, scale, setting.duration).WithEase(grows ? Ease::OutBack : Ease::InOutSine);
    } else {
        anchor.SetLocalPosition(position);
        anchor.SetLocalScale(scale);
    }
    ApplyColor(setting, animated);
}

void RoomLayoutController::ApplyColor(const RoomFocusSetting& setting, bool animated) {
    for (const Handle<Renderer>& renderer : meshRenderers) {
        Material& material = *renderer->OwnMaterial();
        // Colour tweens run on the material, so stopping those of the anchor doesn't end them.
        Tweens::KillAllOf(material);
        if (animated)
            Tweens::Recolor(material, setting.color, setting.duration);
        else
            material.SetColor(Material::colorProperty, setting.color);
    }
}

void RoomLayoutController::Describe(Fields<RoomLayoutController>& fields) {
    fields.Add("noFocus", &RoomLayoutController::noFocusSetting)
        .Add("outFocus", &RoomLayoutController::outFocusSetting)
        .Add("inFocus", &RoomLayoutController::inFocusSetting)
        .Add("anchorTransform", &RoomLayoutController::anchorTransform)
        .Add("meshRenderers", &RoomLayoutController::meshRenderers);
}

void RoomLayoutManager::FocusOnRoom(Handle<RoomLayoutController> target) {
    if (hideViewLayerGroupEnabled && managedViewLayerGroupToHide)
        ViewManager::Instance().HideViewsInLayerGroup(managedViewLayerGroupToHide);
    for (const Handle<RoomLayoutController>& room : layoutControllers) {
        // `target` must be set, as it's dereferenced for each room. For the target itself the
        // difference is zero, but `SetFocus` doesn't use the direction of the focused room.
        Vector3 awayFromFocusedRoom =
            (room->AnchorTransform().LocalPosition() - target->AnchorTransform().LocalPosition()).Normalized();
        // Keeps the other rooms at their height. A difference of (3, 4, 0) is normalized to (0.6,
        // 0.8, 0) and flattened to (0.6, 0, 0), which still points along x.
        awayFromFocusedRoom.y = 0;
        // `SetFocus` ignores the length of this vector.
        room->SetFocus(room == target, /*animated=*/true, awayFromFocusedRoom);
    }
}

void RoomLayoutManager::ReleaseFocus() {
    // Tests the same condition as `FocusOnRoom`, so that the layer group hidden there is shown
    // again.
    if (hideViewLayerGroupEnabled && managedViewLayerGroupToHide)
        ViewManager::Instance().UnhideViewsInLayerGroup(managedViewLayerGroupToHide);
    for (const Handle<RoomLayoutController>& room : layoutControllers)
        room->ClearFocus(/*animated=*/true);
}

void RoomLayoutManager::Describe(Fields<RoomLayoutManager>& fields) {
    fields.Add("layoutControllers", &RoomLayoutManager::layoutControllers)
        .Add("hides", &RoomLayoutManager::managedViewLayerGroupToHide)
        .Add("hideViewLayerGroupEnabled", &RoomLayoutManager::hideViewLayerGroupEnabled);
}

void RoomLayoutManager::Wire(RoomLayoutManager& manager) {
    if (manager.layoutControllers.empty())
        manager.layoutControllers = manager.Node().GetComponentsInChildren<RoomLayoutController>(Inactive::Include);
}

const Registration roomLayout([](TypeRegistry& types) {
    types.Add<RoomFocusSetting>()
        .Add<RoomLayoutController>()
        .Add<RoomLayoutManager>()
        .Wire(&RoomLayoutManager::Wire)
        .Method("FocusOnRoom", &RoomLayoutManager::FocusOnRoom)
        .Method("ReleaseFocus", &RoomLayoutManager::ReleaseFocus);
});

} // namespace Pellory
