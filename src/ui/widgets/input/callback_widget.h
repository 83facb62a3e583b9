#pragma once

#include "ui/widgets/widget.h"

namespace Nuvo {

/// Offers its own hooks as events for data to bind.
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
