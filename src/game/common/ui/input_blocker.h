#pragma once

#include "engine/canvas/ui_component.h"
#include "runtime/fields_fwd.h"

namespace Nuvo {
class InputMask;
struct ViewManagerLayerConfig;
} // namespace Nuvo

namespace Pellory {

struct InputBlockerHandle;

/// Blocks taps while certain calls are under way. `inputBlockerHandle` contains the paths of these calls. Meanwhile,
/// the component can show a picture, such as a spinner.
class AbstractInputBlocker : public UIComponent {
public:
    void UpdateBlockingStatus();
    bool IsBlocking() const { return isBlocking; }

    static void Describe(Fields<AbstractInputBlocker>& fields);

protected:
    virtual bool ShouldBeBlocking() const;
    virtual void BlockInput(bool block) = 0;
    virtual SceneNode& VisualParent() const { return Node(); }

    void OnEnable() override;
    void OnDisable() override;
    void SetBlocking(bool block);

private:
    void OnBlockerVisualLoaded(Handle<SceneNode> visual);

    Ref<InputBlockerHandle> inputBlockerHandle;
    /// The address of the picture that is shown while taps are blocked. If it is empty, no picture is shown.
    std::string inputBlockerAssetName = "UI/Layouts/Shared/Widgets/InputBlockerVisual";
    Handle<SceneNode> inputBlockerVisual;
    bool isBlocking = false;
};

/// Blocks taps on a screen while one of the calls in `urls` is under way. This uses the canvas group of the component's
/// node. Disabling the component ends the block.
///
///     <InputBlocker><handle urls="game/user/consume_rename_token/"/></InputBlocker>
class InputBlocker final : public AbstractInputBlocker {
public:
    /// The path of a simulated call, with which input blockers can be tested in previews. The callback "fake_api_call"
    /// starts it. While it is under way, enabled `InputBlocker`s block taps.
    static constexpr const char* TESTING_API = "testing/fake_api_call/";

protected:
    bool ShouldBeBlocking() const override;
    void BlockInput(bool block) override;

    void OnAttached() override;
    void OnDisable() override;
    void OnCanvasGroupChanged() override;
};

/// Blocks taps on all layers below `blockLayerConfig`, by means of a mask. Disabling the component doesn't remove the
/// mask.
class InputBlockerGlobal final : public AbstractInputBlocker {
public:
    static void Describe(Fields<InputBlockerGlobal>& fields);

protected:
    void BlockInput(bool block) override;
    SceneNode& VisualParent() const override;

    void OnCreate() override;

private:
    Ref<InputMask> inputMaskTemplate;
    Ref<ViewManagerLayerConfig> blockLayerConfig;
    Handle<InputMask> inputMask;
};

} // namespace Pellory
