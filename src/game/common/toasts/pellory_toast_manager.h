#pragma once

#include "foundation/singletons/derived_singleton.h"
#include "game/common/toasts/toast_manager.h"
#include "game/common/toasts/toast_type.h"
#include "runtime/fields_fwd.h"

namespace Pellory {

struct ToastText {
    std::string title;
    std::string body;

    static void Describe(Fields<ToastText>& fields);
};

/// The texts, icon and sound of one type of toast.
struct ToastAsset : Object {
    ToastType toastType = ToastType::Generic;
    bool enabled = true;
    std::string icon;
    /// Its body is the format of the message: {0} is the count, and the caller's arguments follow.
    ToastText singular;
    ToastText plural;
    ToastText stack;
    std::string audioHook;

    static void Describe(Fields<ToastAsset>& fields);
};

/// The one entry by which the game shows a toast. It must be in the scene before the stores are made, and
/// outlives that scene: `<Include address="Core/Toasts"/>`.
class PelloryToastManager : public DerivedSingleton<PelloryToastManager, ToastManager<ToastType>> {
public:
    /// For a store's constructor. Without a manager the producer is dropped.
    static void TryRegisterProducer(const Ref<IToastProducer>& producer);

    using ToastManager::Enqueue;
    void Enqueue(ToastType type, const ValueDictionary& args, const Callback<bool()>& isOutdated = {}) {
        Enqueue(New<Toast>(type, args, isOutdated));
    }

    void ShowToastToPlayer(ToastType type, const std::string& message) { Enqueue(type, {{"message", message}}); }
    /// From the type's asset. Without an enabled one it only logs a warning.
    void ShowToastToPlayer(ToastType type, const ValueList& formatArgs, const ValueDictionary& additionalWidgetData);

    /// Null when the type has none.
    Ref<ToastAsset> GetToastAsset(ToastType type) const;

    static void Describe(Fields<PelloryToastManager>& fields);

    std::vector<Ref<ToastAsset>> toastAssets;

protected:
    void OnCreate() override;
};

} // namespace Pellory
