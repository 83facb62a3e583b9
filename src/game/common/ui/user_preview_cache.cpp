#include "game/common/ui/user_preview_cache.h"

#include "game/common/player_facing_errors.h"
#include "game/core/api/user_api.h"
#include "game/core/records/user_preview.h"

#include <algorithm>

namespace Pellory {

void UserPreviewCache::FetchOtherUsersIfNeeded(const std::vector<int>& userIds) {
    std::vector<int> batch;
    for (const int id : userIds) {
        if (userPreviews.Contains(id) || requestedUserIds.Contains(id))
            continue;
        requestedUserIds.Add(id);
        batch.push_back(id);
        if (std::ssize(batch) == UserAPI::MAX_NUM_USER_PREVIEWS_PER_REQUEST)
            Fetch(std::exchange(batch, {}));
    }
    if (!batch.empty())
        Fetch(batch);
}

// Requests the `UserPreview`s of these players. Players whom the answer lacks stay in `requestedUserIds`, so they
// aren't requested again and again.
void UserPreviewCache::Fetch(const std::vector<int>& userIds) {
    const auto onFailure = [this, userIds](const Value& data, const std::string& message) {
        for (const int id : userIds)
            requestedUserIds.Remove(id);
        std::ranges::copy(userIds, std::back_inserter(failedUserIds));
        // `RetryLater` only returns a failure callback, so this must also call it.
        const RemoteFailureCallback<> waitAndRefetch = RetryLater({this, &UserPreviewCache::RefetchFailedUsers});
        waitAndRefetch(data, message);
    };
    // `retry` only repeats the call a few times. After that, the call fails.
    UserAPI::GetUserPreviews(userIds, {this, &UserPreviewCache::OnUserPreviewsFetched}, {this, onFailure},
                             /*retry=*/true);
}

void UserPreviewCache::RefetchFailedUsers() {
    FetchOtherUsersIfNeeded(std::exchange(failedUserIds, {}));
}

void UserPreviewCache::OnUserPreviewsFetched(const Ref<UserPreviewsResponse>& response) {
    if (!response)
        return;
    const TransactionScope transaction(userPreviews);
    for (const auto& [id, preview] : response->userPreviews)
        userPreviews.Put(id, preview);
}

} // namespace Pellory
