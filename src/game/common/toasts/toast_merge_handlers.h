#pragma once

#include "game/common/toasts/toast_datum.h"
#include "game/common/toasts/toast_type.h"

namespace Pellory {

using ToastList = std::vector<Ref<ToastDatum<ToastType>>>;

/// A toast that shows its "message_plural" instead of its "message" once it has been merged with another toast.
struct PluralToastDatum : ToastDatum<ToastType> {
    using ToastDatum::ToastDatum;

    void Save(std::string_view key, const Value& value) { savedArgs.Set(key, value); }
    /// Returns the value that `Save` has stored under the key, or null if there is none.
    const Value& Retrieve(std::string_view key) const { return savedArgs.Get(key); }

    DictionaryRef savedArgs;
};

/// Merges the waiting toasts of one type, so that fewer are shown.
class ToastMergeHandler {
public:
    virtual ~ToastMergeHandler() = default;

    ToastList MergeToasts(const ToastList& toasts) const { return toasts.size() > 1 ? MergeSeveral(toasts) : toasts; }

private:
    virtual ToastList MergeSeveral(const ToastList& toasts) const = 0;
};

/// Keeps one toast for each combination of "title" and "message". Toasts without a message are all kept, and come
/// first.
class PelloryDefaultToastMergeHandler final : public ToastMergeHandler {
    ToastList MergeSeveral(const ToastList& toasts) const override;
};

/// Merges all toasts into a single one, which has the arguments of the first toast. The argument "message_plural"
/// replaces "message", with the number of toasts filled in. The same applies to other arguments that end in "_plural".
class PluralToastMergeHandler final : public ToastMergeHandler {
    ToastList MergeSeveral(const ToastList& toasts) const override;
};

/// Keeps only one toast for each "name", the one with the highest "level".
class LevelUpToastMergeHandler final : public ToastMergeHandler {
    ToastList MergeSeveral(const ToastList& toasts) const override;
};

} // namespace Pellory
