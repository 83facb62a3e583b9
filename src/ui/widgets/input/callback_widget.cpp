/*
 * Passes the widget's lifecycle hooks on to events that a view can use.
 */
#include "ui/widgets/input/callback_widget.h"

#include "runtime/fields.h"

namespace Nuvo {

void CallbackWidget::Describe(Fields<CallbackWidget>& fields) {
    fields.Inherit<Widget>()
        .Add("onAwake", &CallbackWidget::onAwake)
        .Add("onEnable", &CallbackWidget::onEnable)
        .Add("onDisable", &CallbackWidget::onDisable)
        .Add("onDestroy", &CallbackWidget::onDestroy);
}

void CallbackWidget::OnCreate() {
    // The base class does its own creation work before listeners of `onAwake` run.
    Widget::OnCreate();
    onAwake.Invoke();
}

} // namespace Nuvo
