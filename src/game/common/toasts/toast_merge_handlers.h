#pragma once

#include "game/common/toasts/toast_datum.h"
#include "game/common/toasts/toast_type.h"

namespace Pellory {

using ToastList = std::vector<Ref<ToastDatum<ToastType>>>;

/// A toast that turns to its "message_plural" when the same message comes again.
struct PluralToastDatum : ToastDatum<ToastType> {
    using ToastDatum::ToastDatum;

    void Save(std::string_view key, const Value& value) { savedArgs.Set(key, value); }
    /// Null when nothing was saved under the key.
    const Value& Retrieve(std::string_view key) const { return savedArgs.Get(key); }

    ValueDictionary savedArgs;
};

/// Shortens the list of the waiting toasts of one type.
class ToastMergeHandler {
public:
    virtual ~ToastMergeHandler() = default;

    ToastList MergeToasts(const ToastList& toasts) const { return toasts.size() > 1 ? MergeSeveral(toasts) : toasts; }

private:
    virtual ToastList MergeSeveral(const ToastList& toasts) const = 0;
};

/// Keeps the first toast of each "message". Those without one go to the front.
class PelloryDefaultToastMergeHandler final : public ToastMergeHandler {
    ToastList MergeSeveral(const ToastList& toasts) const override;
};

/// Makes one toast from the first, whose "..._plural" arguments are formats for the count.
class PluralToastMergeHandler final : public ToastMergeHandler {
    ToastList MergeSeveral(const ToastList& toasts) const override;
};

/// Keeps the toast of the highest "level" for each "name".
class LevelUpToastMergeHandler final : public ToastMergeHandler {
    ToastList MergeSeveral(const ToastList& toasts) const override;
};

} // namespace Pellory
