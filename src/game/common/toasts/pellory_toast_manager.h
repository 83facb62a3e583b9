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
    /// The texts of a toast about a single thing. In the body, {0} is replaced by 1, and {1}, {2} and so on by the
    /// caller's arguments.
    ToastText singular;
    ToastText plural;
    ToastText stack;
    std::string audioHook;

    static void Describe(Fields<ToastAsset>& fields);
};

/// Receives all toasts that the game shows. The first scene contains the manager, so that it exists before the stores,
/// which register their toast producers with it.
class PelloryToastManager : public DerivedSingleton<PelloryToastManager, ToastManager<ToastType>> {
public:
    /// Registers a store's toast producer. The store's constructor calls this. If there is no manager, the producer is
    /// dropped.
    static void TryRegisterProducer(const Ref<IToastProducer>& producer);

    using ToastManager::Enqueue;
    void Enqueue(ToastType type, const DictionaryRef& args, const Callback<bool()>& isOutdated = {}) {
        Enqueue(New<Toast>(type, args, isOutdated));
    }

    void ShowToastToPlayer(ToastType type, const std::string& message) { Enqueue(type, {{"message", message}}); }
    /// Shows a toast with the text, icon and sound of the type's `ToastAsset`. If the asset is missing or disabled,
    /// this only logs a warning.
    void ShowToastToPlayer(ToastType type, const ListRef& formatArgs, const DictionaryRef& additionalWidgetData);

    /// Returns null if the type has no asset.
    Ref<ToastAsset> GetToastAsset(ToastType type) const;

    static void Describe(Fields<PelloryToastManager>& fields);

    std::vector<Ref<ToastAsset>> toastAssets;

protected:
    void OnCreate() override;
};

} // namespace Pellory
