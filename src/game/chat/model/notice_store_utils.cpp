#include "game/chat/model/notice_store_utils.h"

#include "game/chat/model/notice_store.h"

#include <algorithm>

namespace Pellory {
namespace {

std::optional<int> OldestMissingId(NoticeCategory category) {
    const std::vector<int> ids = NoticeStore::Instance().missingNoticeIdsToTimestamps.at(category).Keys();
    return ids.empty() ? std::nullopt : std::optional(std::ranges::min(ids));
}

/// For each notice category, returns the first missing notice id plus `offset`, such as -1 for the last id before the
/// gap. If no id is missing, returns the last received id. The keys are the values of `NoticeCategory`.
Dictionary<int, int> IdsAtGaps(int offset) {
    Dictionary<int, int> ids;
    for (const auto& [category, lastId] : NoticeStore::Instance().lastIds) {
        const std::optional<int> firstMissingId = OldestMissingId(category);
        ids.Add(static_cast<int>(category), firstMissingId ? *firstMissingId + offset : lastId);
    }
    return ids;
}

int CountUnread(NoticeCategory category, std::optional<NoticeType> type = std::nullopt) {
    int count = 0;
    for (const auto& [id, notice] : NoticeStore::Instance().notices.at(category)) {
        const bool hasType = !type || notice->type == type;
        if (hasType && NoticeExtension::IsUnread(*notice))
            ++count;
    }
    return count;
}

} // namespace

Dictionary<int, int> NoticeStoreUtils::NoticesLastIdMap() {
    Dictionary<int, int> ids;
    for (const auto& [category, lastId] : NoticeStore::Instance().lastIds)
        ids.Add(static_cast<int>(category), lastId);
    return ids;
}

Dictionary<int, int> NoticeStoreUtils::OldestMissingNoticeIds() {
    return IdsAtGaps(/*offset=*/0);
}

Dictionary<int, int> NoticeStoreUtils::GetNoticeIdsToPoll() {
    return IdsAtGaps(/*offset=*/-1);
}

std::optional<double> NoticeStoreUtils::GetOldestMissingNoticeTimestamp() {
    std::vector<double> timestamps;
    for (const auto& [category, idGaps] : NoticeStore::Instance().missingNoticeIdsToTimestamps) {
        // Each key of `idGaps` is the first id of a gap. Later gaps have higher ids, so the first gap is the oldest.
        if (const std::optional<int> firstMissingId = OldestMissingId(category))
            timestamps.push_back(idGaps.At(*firstMissingId).missingSince);
    }
    return timestamps.empty() ? std::nullopt : std::optional(std::ranges::min(timestamps));
}

int NoticeStoreUtils::GetNewCombatNoticeCount(std::optional<NoticeType> type) {
    return CountUnread(NoticeCategory::COMBAT, type);
}

int NoticeStoreUtils::GetAllyNoticeCount(bool newOnly) {
    return newOnly ? CountUnread(NoticeCategory::ALLY)
                   : NoticeStore::Instance().notices.at(NoticeCategory::ALLY).Count();
}

int NoticeStoreUtils::GetNewOtherNoticeCount() {
    return CountUnread(NoticeCategory::DEFAULT);
}

} // namespace Pellory
