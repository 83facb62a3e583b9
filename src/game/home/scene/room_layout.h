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

/// One look of a room, relative to its resting one.
struct RoomFocusSetting : Asset {
    static void Describe(Fields<RoomFocusSetting>& fields);

    Color color = Color::White();
    float scale = 1;
    float offset = 0;
    float duration = 0;
};

/// Lifts its room while that is focused, and slides it aside while another is.
class RoomLayoutController final : public Component {
public:
    /// Its own node, unless another is given.
    SceneNode& AnchorTransform() const { return anchorTransform ? *anchorTransform : Node(); }
    /// Those that take the colour of each look.
    void RegisterMeshRenderers(std::vector<Handle<Renderer>> renderers) { meshRenderers = std::move(renderers); }

    void SetFocus(bool focus, bool animated, Vector3 escapeDirection);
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

/// Arranges the rooms of a floor around the one that is focused.
class RoomLayoutManager final : public Component {
public:
    void FocusOnRoom(Handle<RoomLayoutController> target);
    void ReleaseFocus();
    void SetHideViewLayerGroupEnabled(bool enabled) { hideViewLayerGroupEnabled = enabled; }

    static void Describe(Fields<RoomLayoutManager>& fields);
    /// Takes the rooms beneath it, unless data lists them.
    static void Wire(RoomLayoutManager& manager);

private:
    std::vector<Handle<RoomLayoutController>> layoutControllers;
    /// Hidden while a room is focused.
    Ref<ViewManagerLayerConfigGroup> managedViewLayerGroupToHide;
    bool hideViewLayerGroupEnabled = true;
};

} // namespace Pellory
