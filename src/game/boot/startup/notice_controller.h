#pragma once

#include "engine/scene/component.h"

namespace Engine {
class Button;
class Text;
} // namespace Engine

namespace Pellory {

struct StartupNotice;

/// A notice over the whole screen, which needs no view manager: `<Include address="Startup/Notice"/>`.
class NoticeController : public Component {
public:
    /// An empty `dismissLabel` leaves that button's text as it is.
    void ShowNotice(const std::string& title, const std::string& message, const std::string& actionLabel,
                    Callback<> action, const std::string& dismissLabel, Callback<> dismissed, bool dismissEnabled);
    /// A blocking one cannot be dismissed.
    void ShowStartupNotice(const StartupNotice& startupNotice, Callback<> dismissed);
    void Hide();

    void OnDismissTriggered();
    /// The notice stays open.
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
