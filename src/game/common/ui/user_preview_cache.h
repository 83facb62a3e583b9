#pragma once

#include "observation/observable_dictionary.h"
#include "runtime/hash_set.h"

namespace Pellory {

struct UserPreview;
struct UserPreviewsResponse;

/// The crews of players whom a list names. Each screen that shows some has its own, and asks it for whom it lists:
///
///     KeepFilled(&FriendList::Refill, relationships.followed, previews->userPreviews);
///     previews->FetchOtherUsersIfNeeded(relationships.followed.Keys());
class UserPreviewCache : public Object {
public:
    /// Asks for those that are neither known nor on their way, nor again for whom it has.
    void FetchOtherUsersIfNeeded(const std::vector<int>& userIds);
    void OnUserPreviewsFetched(const Ref<UserPreviewsResponse>& response);

    /// By user id. The server may answer with null.
    ObservableDictionary<int, Ref<UserPreview>> userPreviews;

private:
    void Fetch(const std::vector<int>& userIds);
    void FetchRefused();

    HashSet<int> requestedUserIds;
    std::vector<int> refusedUserIds;
};

} // namespace Pellory
