#include "game/common/toasts/toast_merge_handlers.h"

#include "runtime/format.h"

namespace Pellory {
namespace {

using Toast = Ref<ToastDatum<ToastType>>;

constexpr std::string_view KEY_TITLE = "title";
constexpr std::string_view KEY_MESSAGE = "message";
constexpr std::string_view KEY_MESSAGE_PLURAL = "message_plural";
constexpr std::string_view KEY_NAME = "name";
constexpr std::string_view KEY_LEVEL = "level";
constexpr std::string_view PLURAL_SUFFIX = "_plural";

/// Returns the message that the toast has if it isn't merged with others.
Value SingularMessage(const Toast& toast) {
    const Ref<PluralToastDatum> plural = toast.As<PluralToastDatum>();
    // A merged `PluralToastDatum` may show its plural message. It has then saved this one.
    const Value savedMessage = plural ? plural->Retrieve(KEY_MESSAGE) : Value();
    return savedMessage.IsNull() ? toast->args.Get(KEY_MESSAGE) : savedMessage;
}

void UsePluralMessage(const Toast& toast) {
    const Ref<PluralToastDatum> plural = toast.As<PluralToastDatum>();
    if (!plural || !plural->args.Contains(KEY_MESSAGE_PLURAL))
        return;
    plural->Save(KEY_MESSAGE, SingularMessage(toast));
    plural->args.Set(KEY_MESSAGE, plural->args.Get(KEY_MESSAGE_PLURAL));
}

} // namespace

ToastList PelloryDefaultToastMergeHandler::MergeSeveral(const ToastList& toasts) const {
    ToastList merged;
    Dictionary<std::string, Toast> byMessage;
    for (const Toast& toast : toasts) {
        const Value message = SingularMessage(toast);
        // The title is part of the key, because two friends may send the same message.
        const std::string key = Format("{0}\n{1}", toast->args.Get(KEY_TITLE), message);
        if (message.IsNull()) // A toast without a message is always kept.
            merged.push_back(toast);
        else if (!byMessage.TryAdd(key, toast))
            UsePluralMessage(byMessage.At(key));
    }
    std::ranges::copy(byMessage.Values(), std::back_inserter(merged));
    return merged;
}

ToastList PluralToastMergeHandler::MergeSeveral(const ToastList& toasts) const {
    const Toast& first = toasts.front();
    const DictionaryRef args = first->args.Clone();
    for (const auto& [key, value] : first->args) {
        // For example, the text under "message_plural" replaces the one under "message".
        if (key.ends_with(PLURAL_SUFFIX) && !value.ToString().empty()) {
            args.Set(key.substr(0, key.size() - PLURAL_SUFFIX.size()), Format(value.ToString(), toasts.size()));
            args.Remove(key);
        }
    }
    return {New<ToastDatum<ToastType>>(first->type, args)};
}

ToastList LevelUpToastMergeHandler::MergeSeveral(const ToastList& toasts) const {
    const auto levelOf = [](const Toast& toast) { return toast->args.Get(KEY_LEVEL).AsOrDefault<int>(); };
    Dictionary<std::string, Toast> byName;
    for (const Toast& toast : toasts) {
        Toast& highestToast = byName[toast->args.Get(KEY_NAME).ToString()];
        if (!highestToast || levelOf(toast) > levelOf(highestToast))
            highestToast = toast;
    }
    return byName.Values();
}

} // namespace Pellory
