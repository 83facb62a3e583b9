#pragma once

#include "observation/observable_dictionary.h"
#include "runtime/hash_set.h"

namespace Pellory {

struct UserPreview;
struct UserPreviewsResponse;

/// Fetches the `UserPreview`s of other players, which contain their names, avatars and crews. A screen creates its own
/// cache:
///
///     CallNowAndOnChange(&FriendList::Refill, relationships.followed, previews->userPreviews);
///     previews->FetchOtherUsersIfNeeded(relationships.followed.Keys());
class UserPreviewCache : public Object {
public:
    /// Requests the `UserPreview`s that haven't been received or requested yet.
    void FetchOtherUsersIfNeeded(const std::vector<int>& userIds);
    void OnUserPreviewsFetched(const Ref<UserPreviewsResponse>& response);

    /// The keys are user ids. A value is null if the server has sent null.
    ObservableDictionary<int, Ref<UserPreview>> userPreviews;

private:
    void Fetch(const std::vector<int>& userIds);
    void RefetchFailedUsers();

    HashSet<int> requestedUserIds;
    std::vector<int> failedUserIds;
};

} // namespace Pellory
