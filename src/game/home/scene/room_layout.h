#pragma once

#include "engine/assets/asset.h"
#include "engine/math/color.h"
#include "engine/scene/component.h"

namespace Engine {
class Renderer;
}

namespace Nuvo {
struct ViewManagerLayerConfigGroup;
}

namespace Pellory {

/// The look of a room in one of three states: the room has the focus, another room has it, or no room has it. The scale
/// and the offset are relative to the room's usual scale and position.
struct RoomFocusSetting : Asset {
    static void Describe(Fields<RoomFocusSetting>& fields);

    Color color = Color::White();
    float scale = 1;
    float offset = 0;
    float duration = 0;
};

/// Raises its room while this room has the focus, and moves it aside while another room has the focus.
class RoomLayoutController final : public Component {
public:
    /// The node that this component moves and scales. This is its own node, unless the XML names another one.
    SceneNode& AnchorTransform() const { return anchorTransform ? *anchorTransform : Node(); }
    /// Sets the renderers that take the colour of the current `RoomFocusSetting`.
    void RegisterMeshRenderers(std::vector<Handle<Renderer>> renderers) { meshRenderers = std::move(renderers); }

    void SetFocus(bool focus, bool animated, Vector3 awayFromFocusedRoom);
    void ClearFocus(bool animated) { ApplyFocusSetting(*noFocusSetting, animated, Vector3::Up()); }
    void ApplyFocusSetting(const RoomFocusSetting& setting, bool animated, Vector3 direction);

    static void Describe(Fields<RoomLayoutController>& fields);

protected:
    void OnCreate() override;

private:
    void ApplyColor(const RoomFocusSetting& setting, bool animated);

    Ref<RoomFocusSetting> noFocusSetting;
    Ref<RoomFocusSetting> outFocusSetting;
    Ref<RoomFocusSetting> inFocusSetting;
    Handle<SceneNode> anchorTransform;
    std::vector<Handle<Renderer>> meshRenderers;
    Vector3 restingPosition;
    Vector3 restingScale;
};

/// Moves all rooms of a floor when one of them gets or loses the focus. Also hides some view layers during the focus.
class RoomLayoutManager final : public Component {
public:
    void FocusOnRoom(Handle<RoomLayoutController> target);
    void ReleaseFocus();
    void SetHideViewLayerGroupEnabled(bool enabled) { hideViewLayerGroupEnabled = enabled; }

    static void Describe(Fields<RoomLayoutManager>& fields);
    /// If the XML doesn't list the rooms of this floor, uses all rooms below the component's node.
    static void Wire(RoomLayoutManager& manager);

private:
    std::vector<Handle<RoomLayoutController>> layoutControllers;
    /// The view layers that are hidden while a room has the focus.
    Ref<ViewManagerLayerConfigGroup> managedViewLayerGroupToHide;
    bool hideViewLayerGroupEnabled = true;
};

} // namespace Pellory
