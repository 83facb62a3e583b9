/*
 * Reads typed values out of the loosely keyed `data` of a notice, and decides whether a notice is
 * unread and which event it reports on.
 */
#include "game/chat/records/notice.h"

#include "foundation/localization/localized_string.h"
#include "game/chat/model/notice_store.h"
#include "runtime/fields.h"

namespace Pellory {

std::string Notice::TargetName() const {
    // Only a missing name is replaced; an empty one is returned as it is.
    const Value& name = data.Get("target_name");
    return name.IsNull() ? LocalizedString("building").ToString() : name.ToString();
}

bool Notice::IsCastingSuccess() const {
    // A casting result without the key `success` counts as failed.
    return type == NoticeType::CASTING_RESULT && data.Get("success").AsOr(false);
}

int Notice::Int32(const char* key) const {
    // A stored -1 looks the same to callers as a missing key.
    return FromValue<std::optional<int>>(data.Get(key), key).value_or(NULL_VALUE);
}

int64_t Notice::Int64(const char* key) const {
    return FromValue<std::optional<int64_t>>(data.Get(key), key).value_or(NULL_VALUE);
}

void Notice::Describe(Fields<Notice>& fields) {
    fields.Add("id", &Notice::id)
        .Add("type", &Notice::type)
        .Add("category", &Notice::category)
        .Add("data", &Notice::data)
        .Add("timestamp", &Notice::timestamp);
}

bool NoticeExtension::IsUnread(const Notice& notice) {
    // Ids are compared within the category, as each has its own sequence: if 40 was the last one
    // viewed there, 41 is unread and 40 is not.
    return notice.id > NoticeStore::Instance().lastViewedIds.Get(notice.category);
}

int64_t NoticeExtension::GetInstanceId(const Notice& notice) {
    // A combat notice without its id gives -1, while an unsupported type such as `SCOUT` gives -2.
    switch (notice.type) {
    case NoticeType::COMBAT:
    case NoticeType::OFFENSIVE_REINFORCEMENT: return notice.CombatInstanceId();
    case NoticeType::GATHERING: return notice.GatheringInstanceId();
    case NoticeType::DUMPING: return notice.DumpingInstanceId();
    // This value means that the function doesn't support the type.
    default: return Notice::INIT_VALUE;
    }
}

void TransientNotice::Describe(Fields<TransientNotice>& fields) {
    fields.Add("type", &TransientNotice::type)
        .Add("title", &TransientNotice::title)
        .Add("title_plural", &TransientNotice::titlePlural)
        .Add("message", &TransientNotice::message)
        .Add("message_plural", &TransientNotice::messagePlural);
}

} // namespace Pellory
