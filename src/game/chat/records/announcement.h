#pragma once

#include "game/realm/records/site_type.h"
#include "runtime/fields_fwd.h"
#include "runtime/ref.h"

namespace Pellory {

/// Something that the server tells a channel, carried in a message's text.
struct Announcement : Object {
    /// As the server composed it.
    std::string message;

    static void Describe(Fields<Announcement>& fields);
};

struct RallyAnnouncement : Announcement {
    /// Whom it concerns. With `TARGET` the group that hears it is defending.
    enum class MessageType { INITIATOR = 1, TARGET };

    std::optional<MessageType> messageType;
    std::optional<int> initiatorId;
    std::string initiatorName;
    std::optional<int> initiatorAvatarType;
    std::optional<int> initiatorAvatarId;
    std::optional<SiteType> targetType;
    std::optional<int> targetId;
    std::string targetName;
    std::optional<int> targetAvatarType;
    std::optional<int> targetAvatarId;

    static void Describe(Fields<RallyAnnouncement>& fields);
};

struct WonderAnnouncement : Announcement {
    std::optional<int> groupId;

    static void Describe(Fields<WonderAnnouncement>& fields);
};

struct TitanAnnouncement : Announcement {};
struct ShieldAnnouncement : Announcement {};
struct RaidAnnouncement : Announcement {};

/// Base of the announcements that concern one member of the group.
struct MemberAnnouncement : Announcement {
    int userId = 0;
    std::string username;
    int avatarType = 0;
    int avatarId = 0;

    static void Describe(Fields<MemberAnnouncement>& fields);
};

struct GroupTopicAnnouncement : MemberAnnouncement {};

/// With neither flag, the member has left.
struct GroupMemberChangeAnnouncement : MemberAnnouncement {
    bool joined = false;
    bool kicked = false;

    static void Describe(Fields<GroupMemberChangeAnnouncement>& fields);
};

struct UserAnnouncement : Object {
    std::optional<int> groupId;
    std::string message;

    static void Describe(Fields<UserAnnouncement>& fields);
};

} // namespace Pellory
