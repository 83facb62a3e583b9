#pragma once

#include "foundation/singletons/singleton_behaviour.h"
#include "game/common/toasts/toast_consumer.h"
#include "game/common/toasts/toast_merge_handlers.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

/// How toasts of certain types are shown.
struct ToastDisplaySetting : Object {
    std::vector<ToastType> types;
    Ref<ViewLayerPairAsset> toastViewLayerPair;
    /// In seconds.
    float duration = 0;
    /// The icon for toasts that don't have their own.
    std::string icon;

    static void Describe(Fields<ToastDisplaySetting>& fields);
};

/// Merges the waiting toasts of each type, and shows the toasts one after another. Each toast has its own view.
class PelloryToastConsumer final : public SingletonBehaviour<PelloryToastConsumer>, public IToastConsumer<ToastType> {
public:
    /// Shows the toasts. If there is no view manager, they are dropped, and `OnConsumed` is still raised.
    void Consume(const ToastList& toasts) override;
    /// Shows no new toasts until the screen has been destroyed, so that they don't cover it.
    void WaitFor(SceneNode& screen) { awaitedScreen = &screen; }

    static void Describe(Fields<PelloryToastConsumer>& fields);

protected:
    void OnCreate() override { SetInstance(this); }

private:
    /// Merges the waiting toasts that have the same type as the first one. Then removes the first toast from the list
    /// and returns it.
    Ref<ToastDatum<ToastType>> TakeNextToast();
    Ref<ToastDisplaySetting> DisplaySettingFor(ToastType type) const;
    Routine ShowToasts();

    Ref<ToastDisplaySetting> defaultToastDisplaySetting;
    std::vector<Ref<ToastDisplaySetting>> toastDisplaySettings;

    ToastList toastsToShow;
    bool isPresenting = false;
    Handle<SceneNode> awaitedScreen;
};

} // namespace Pellory
