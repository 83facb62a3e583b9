#pragma once

#include "net/base_api.h"

namespace Pellory {

struct User;

/// A comment that somebody has written on a player's wall.
struct WallComment : Object {
    int id = 0;
    Ref<User> user;
    std::string comment;
    int64_t timestamp = 0;
    bool active = false;

    /// Compares by time, then by id. Older comments come first.
    int CompareTo(const WallComment& other) const;

    static void Describe(Fields<WallComment>& fields);
};

struct WallPacket : Object {
    std::vector<Ref<WallComment>> comments;

    static void Describe(Fields<WallPacket>& fields);
};

/// Sends the calls that read, write and delete comments on players' walls. The answer to `PostWallComment` contains
/// only the new comment. The answers to the other calls contain the whole wall, the newest comment first. No store
/// keeps the comments.
class WallAPI : public BaseAPI {
public:
    static void GetWallComments(int otherUserId, RemoteSuccessCallback<Ref<WallPacket>> success,
                                RemoteFailureCallback<> failure, bool retry);
    static void PostWallComment(int toUserId, const std::string& comment,
                                RemoteSuccessCallback<Ref<WallPacket>> success, RemoteFailureCallback<> failure,
                                bool retry);
    static void DeleteWallComments(const std::vector<int>& commentIds, RemoteSuccessCallback<Ref<WallPacket>> success,
                                   RemoteFailureCallback<> failure, bool retry);
};

} // namespace Pellory
