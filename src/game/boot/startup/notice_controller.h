#pragma once

#include "engine/scene/component.h"

namespace Engine {
class Button;
class Text;
} // namespace Engine

namespace Pellory {

struct StartupNotice;

/// Shows a notice that covers the whole screen. Works without a `ViewManager`. To add this component to a scene:
///
///     <Include address="Startup/Notice"/>
class NoticeController : public Component {
public:
    /// Shows a notice with a button for `action`, and with a dismiss button if `dismissEnabled` is true. If
    /// `dismissLabel` is empty, the dismiss button keeps its text.
    void ShowNotice(const std::string& title, const std::string& message, const std::string& actionLabel,
                    Callback<> action, const std::string& dismissLabel, Callback<> dismissed, bool dismissEnabled);
    /// Shows a notice at the start of the game. The player can't dismiss it if it is blocking.
    void ShowStartupNotice(const StartupNotice& startupNotice, Callback<> dismissed);
    void Hide();

    void OnDismissTriggered();
    /// Runs the notice's action. The notice stays open.
    void OnActionTriggered() { onAction.InvokeIfSet(); }

    static void Describe(Fields<NoticeController>& fields);

private:
    void Show(const std::string& message, bool hasAction, bool isDismissible);

    Handle<SceneNode> viewContainer;
    Handle<Text> titleText;
    Handle<Text> messageText;
    Handle<Text> actionText;
    Handle<Text> dismissText;
    Handle<Button> actionButton;
    Handle<Button> dismissButton;

    Callback<> onAction;
    Callback<> onDismiss;
};

} // namespace Pellory
