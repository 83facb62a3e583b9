#pragma once

#include "foundation/singletons/singleton_behaviour.h"
#include "game/common/toasts/toast_consumer.h"
#include "game/common/toasts/toast_merge_handlers.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

/// How the toasts of some types are shown.
struct ToastDisplaySetting : Object {
    std::vector<ToastType> types;
    Ref<ViewLayerPairAsset> toastViewLayerPair;
    /// Seconds.
    float duration = 0;
    /// For a toast that brings none.
    std::string icon;

    static void Describe(Fields<ToastDisplaySetting>& fields);
};

/// Merges the waiting toasts of each type and shows them one after another, each in a view of its own.
class PelloryToastConsumer final : public SingletonBehaviour<PelloryToastConsumer>, public IToastConsumer<ToastType> {
public:
    /// Without a view manager the toasts are dropped, and count as consumed.
    void Consume(const ToastList& toasts) override;
    /// Toasts wait until that screen has gone, so that none covers what is played there.
    void WaitFor(SceneNode& screen) { awaitedScreen = &screen; }

    static void Describe(Fields<PelloryToastConsumer>& fields);

protected:
    void OnCreate() override { SetInstance(this); }

private:
    /// Merges those of the first one's type, and takes out the first.
    Ref<ToastDatum<ToastType>> TakeNext();
    Ref<ToastDisplaySetting> DisplaySettingFor(ToastType type) const;
    Routine ShowToasts();

    Ref<ToastDisplaySetting> defaultToastDisplaySetting;
    std::vector<Ref<ToastDisplaySetting>> toastDisplaySettings;

    ToastList toastsToShow;
    bool isPresenting = false;
    Handle<SceneNode> awaitedScreen;
};

} // namespace Pellory
