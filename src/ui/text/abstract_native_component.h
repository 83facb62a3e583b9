#pragma once

#include "engine/canvas/ui_component.h"
#include "runtime/value.h"
#include "ui/views/transition_action.h"

namespace Nuvo {

/// A control that the platform's own may stand in for. That one is drawn over everything, so it is
/// shown only while its view is on top, and is told where to be. Nothing is sent before it registers.
class AbstractNativeComponent : public UIComponent {
public:
    /// Whether a native control exists.
    bool IsNative() const { return nativeCreated; }
    /// Whether one would be shown.
    bool IsNativeVisible() const { return nativeVisible; }

    /// A message from the plugin.
    virtual void OnNativeEditUpdate(const ValueDictionary& message) = 0;

    static void Describe(Fields<AbstractNativeComponent>& fields);

    /// The view that it lies in, unless another is given.
    Handle<ViewController> parentViewController;
    bool animateWithKeyboard = false;

protected:
    /// Called at the start if it has registered and the bridge makes controls. It ends in `SendCreation`.
    virtual void CreateNative() = 0;

    virtual void OnParentViewControllerDidTransition(TransitionType type);
    virtual void OnUIStackChanged();
    virtual void UpdateNativeVisibility();
    virtual void UpdateNativeInteractability();

    /// Gives the plugin's answer, or null.
    Value SendPluginMessage(const ValueDictionary& message) const;
    /// Sends an instruction that makes the control, followed by its rectangle and then its state.
    void SendCreation(const ValueDictionary& message);
    void SendRect();
    Canvas& RootCanvas() const;

    void OnStart() override;
    void OnEnable() override;
    void OnDisable() override { UpdateNativeVisibility(); }
    void OnDestroy() override;
    void OnCanvasGroupChanged() override;

    /// What the native control covers.
    Handle<RectTransform> nativeRect;
    bool interactable = true;

private:
    bool Register();
    bool IsRectReady() const;
    void AddRect(const ValueDictionary& message) const;
    Routine SendRectWhenReady();

    std::optional<int> receiverId;
    bool nativeCreated = false;
    bool nativeRectInitialized = false;
    bool nativeVisible = false;
    bool topInHierarchy = false;
    bool groupsAllowInteraction = true;
};

} // namespace Nuvo
