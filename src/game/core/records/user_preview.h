#pragma once

#include "runtime/dictionary.h"
#include "runtime/fields_fwd.h"

namespace Pellory {

struct UserGroupInfo;

/// Enough of a player to show their name and avatar.
struct UserPreview : Object {
    int userId = 0;
    std::string username;
    int avatarType = 0;
    int avatarId = 0;
    std::string groupTag;
    Ref<UserGroupInfo> groupInfo;

    static void Describe(Fields<UserPreview>& fields);
};

struct UserPreviewsResponse : Object {
    Dictionary<int, Ref<UserPreview>> userPreviews;

    static void Describe(Fields<UserPreviewsResponse>& fields);
};

} // namespace Pellory
