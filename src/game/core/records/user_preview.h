#pragma once

#include "runtime/dictionary.h"
#include "runtime/fields_fwd.h"

namespace Pellory {

struct UserGroupInfo;

/// The part of a player's profile that is needed to show their name, avatar and crew.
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
