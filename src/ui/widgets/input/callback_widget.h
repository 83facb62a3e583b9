#pragma once

#include "ui/widgets/widget.h"

namespace Nuvo {

/// Invokes events when it is created, enabled, disabled and destroyed. The XML of a view can call methods in these
/// events.
class CallbackWidget : public Widget {
public:
    static void Describe(Fields<CallbackWidget>& fields);

    SceneEvent<> onAwake{this};
    SceneEvent<> onEnable{this};
    SceneEvent<> onDisable{this};
    SceneEvent<> onDestroy{this};

protected:
    void OnCreate() override;
    void OnEnable() override { onEnable.Invoke(); }
    void OnDisable() override { onDisable.Invoke(); }
    void OnDestroy() override { onDestroy.Invoke(); }
};

} // namespace Nuvo
