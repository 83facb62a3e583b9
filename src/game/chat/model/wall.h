#pragma once

#include "net/base_api.h"

namespace Pellory {

struct User;

/// What a visitor has written on a player's wall.
struct WallComment : Object {
    int id = 0;
    Ref<User> user;
    std::string comment;
    int64_t timestamp = 0;
    bool active = false;

    /// The older first; then by id.
    int CompareTo(const WallComment& other) const;

    static void Describe(Fields<WallComment>& fields);
};

struct WallPacket : Object {
    std::vector<Ref<WallComment>> comments;

    static void Describe(Fields<WallPacket>& fields);
};

/// A post is answered with the new comment alone, and the others with the wall as it then stands, the newest first. The
/// client keeps none of it.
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
