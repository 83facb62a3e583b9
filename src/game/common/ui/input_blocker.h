#pragma once

#include "engine/canvas/ui_component.h"
#include "runtime/fields_fwd.h"

namespace Nuvo {
class InputMask;
struct ViewManagerLayerConfig;
} // namespace Nuvo

namespace Pellory {

struct InputBlockerHandle;

/// Stops taps, and shows that it does, while a call to one of its handle's paths is in flight.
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
    /// Empty to block without a visual.
    std::string inputBlockerAssetName = "UI/Layouts/Shared/Widgets/InputBlockerVisual";
    Handle<SceneNode> inputBlockerVisual;
    bool isBlocking = false;
};

/// Blocks one screen through the canvas group of its node. Disabling it lifts the block.
///
///     <InputBlocker><handle urls="game/user/consume_rename_token/"/></InputBlocker>
class InputBlocker final : public AbstractInputBlocker {
public:
    /// The path of a preview's "fake_api_call", which blocks too.
    static constexpr const char* TESTING_API = "testing/fake_api_call/";

protected:
    bool ShouldBeBlocking() const override;
    void BlockInput(bool block) override;

    void OnAttached() override;
    void OnDisable() override;
    void OnCanvasGroupChanged() override;
};

/// Blocks every layer beneath its own with a mask. Disabling it leaves the mask as it is.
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
