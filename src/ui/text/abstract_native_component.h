#pragma once

#include "engine/canvas/ui_component.h"
#include "runtime/value.h"
#include "ui/views/transition_action.h"

namespace Nuvo {

/// Base of the controls that a native control of the platform can replace. Native controls are drawn in front of the
/// whole interface, so they are shown only while their view is on top.
class AbstractNativeComponent : public UIComponent {
public:
    /// Whether the native control has been created.
    bool HasNativeControl() const { return nativeCreated; }
    /// Whether the native control should be visible: this component's node is active, and its view is on top. The
    /// result is also correct if no native control has been created.
    bool IsNativeVisible() const { return nativeVisible; }

    /// Handles a message from the plugin that shows native controls.
    virtual void OnNativeEditUpdate(const DictionaryRef& message) = 0;

    static void Describe(Fields<AbstractNativeComponent>& fields);

    /// The view that contains this component, unless the XML names another view.
    Handle<ViewController> parentViewController;
    bool animateWithKeyboard = false;

protected:
    /// Creates the native control by calling `SendCreation`. This function runs once, when the component starts, and
    /// only if native controls are supported.
    virtual void CreateNative() = 0;

    virtual void OnParentViewControllerDidTransition(TransitionType type);
    virtual void OnUIStackChanged();
    virtual void UpdateNativeVisibility();
    virtual void UpdateNativeInteractability();

    /// Sends a message to the plugin for native controls, and returns the plugin's result. Returns null if the plugin
    /// gives no result, or if there is no plugin.
    Value SendPluginMessage(const DictionaryRef& message) const;
    /// Creates the native control: adds its rectangle to `message`, and sends this to the plugin. Then also sends
    /// whether the control is visible and can be used.
    void SendCreation(const DictionaryRef& message);
    void SendRect();
    Canvas& RootCanvas() const;

    void OnStart() override;
    void OnEnable() override;
    void OnDisable() override { UpdateNativeVisibility(); }
    void OnDestroy() override;
    void OnCanvasGroupChanged() override;

    /// The rectangle that the native control covers.
    Handle<RectTransform> nativeRect;
    bool interactable = true;

private:
    bool Register();
    bool IsRectReady() const;
    void AddRect(const DictionaryRef& message) const;
    Routine SendRectWhenReady();

    std::optional<int> receiverId;
    bool nativeCreated = false;
    bool nativeRectInitialized = false;
    bool nativeVisible = false;
    bool topInHierarchy = false;
    bool groupsAllowInteraction = true;
};

} // namespace Nuvo
