/*
 * Builds toasts from a type and arguments, with the text, icon and sound that the matching
 * `ToastAsset` holds. `ShowToastToPlayer` looks up the asset, formats its singular text and hands
 * the result to `Enqueue` as widget data.
 */
#include "game/common/toasts/pellory_toast_manager.h"

#include "engine/data/type_registry.h"
#include "foundation/localization/localized_string.h"
#include "foundation/logging/logging.h"
#include "game/common/toasts/pellory_toast_consumer.h"
#include "runtime/fields.h"
#include "runtime/format.h"

namespace Pellory {

void ToastText::Describe(Fields<ToastText>& fields) {
    fields.Add("title", &ToastText::title).Add("body", &ToastText::body);
}

void ToastAsset::Describe(Fields<ToastAsset>& fields) {
    fields.Add("toastType", &ToastAsset::toastType)
        .Add("enabled", &ToastAsset::enabled)
        .Add("icon", &ToastAsset::icon)
        .Add("singular", &ToastAsset::singular)
        .Add("plural", &ToastAsset::plural)
        .Add("stack", &ToastAsset::stack)
        .Add("audioHook", &ToastAsset::audioHook);
}

void PelloryToastManager::OnCreate() {
    SetInstance(this);
    Node().SurviveSceneLoads();
    // Looks for the consumer only here, so it must exist before this manager is created. It is set
    // before the base class runs its own `OnCreate`.
    consumer = PelloryToastConsumer::TryInstance();
    ToastManager::OnCreate();
}

void PelloryToastManager::TryRegisterProducer(const Ref<IToastProducer>& producer) {
    // Without a manager the producer is dropped and not kept for later, so callers must register
    // again once there is one.
    if (PelloryToastManager* manager = TryInstance())
        manager->RegisterProducer(producer);
}

void PelloryToastManager::ShowToastToPlayer(ToastType type, const ListRef& formatArgs,
                                            const DictionaryRef& additionalWidgetData) {
    const Ref<ToastAsset> asset = GetToastAsset(type);
    if (!asset || !asset->enabled) { // A type that is switched off gets the same warning.
        Logging::LogWarning("PelloryToastManager: asset for toast type {0} is undefined", type);
        return;
    }
    // In the text, {0} stands for a number of toasts, which is always 1 here. The caller's arguments begin at {1}.
    constexpr int toastCount = 1;
    // Works on a copy, so that the inserted count doesn't appear in the caller's list.
    const ListRef countAndArgs = formatArgs.Clone();
    countAndArgs.Insert(0, toastCount);
    // The text is localized before the values go in, so each translation can place them as it
    // likes. With the text "{1} reached level {2}" and the arguments Hero and 5, the list is 1,
    // Hero, 5 and the message is "Hero reached level 5".
    const std::string message = FormatValues(LocalizedString(asset->singular.body).ToString(), countAndArgs.Items());
    const DictionaryRef args{{"message", message}, {"toast_icon", asset->icon}, {"audio_asset", asset->audioHook}};
    // The caller's data comes last, so it replaces a default with the same key, such as
    // `toast_icon`.
    for (const auto& [key, value] : additionalWidgetData)
        args.Set(key, value);
    Enqueue(type, args);
}

Ref<ToastAsset> PelloryToastManager::GetToastAsset(ToastType type) const {
    // If several assets have the same type, the first one is used.
    const auto found = std::ranges::find(toastAssets, type, &ToastAsset::toastType);
    return found != toastAssets.end() ? *found : nullptr;
}

void PelloryToastManager::Describe(Fields<PelloryToastManager>& fields) {
    fields.Add("toastAssets", &PelloryToastManager::toastAssets);
}

const Registration pelloryToastManager([](TypeRegistry& types) { types.Add<PelloryToastManager>(); });

} // namespace Pellory
