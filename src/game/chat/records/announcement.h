#pragma once

#include "game/realm/records/site_type.h"
#include "runtime/fields_fwd.h"
#include "runtime/ref.h"

namespace Pellory {

/// An announcement of the server in a chat channel. It is a JSON object in the text of a `ChatMessage`.
struct Announcement : Object {
    /// The server's text, which may contain markup tags.
    std::string message;

    static void Describe(Fields<Announcement>& fields);
};

struct RallyAnnouncement : Announcement {
    /// Whether the announcement is for the crew that attacks with the rally (`INITIATOR`), or for the crew that is
    /// attacked (`TARGET`).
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

/// Base of the announcements about one member of the crew.
struct MemberAnnouncement : Announcement {
    int userId = 0;
    std::string username;
    int avatarType = 0;
    int avatarId = 0;

    static void Describe(Fields<MemberAnnouncement>& fields);
};

struct GroupTopicAnnouncement : MemberAnnouncement {};

/// Says that a member has joined the crew, was removed from it, or, if neither flag is set, has left it.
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
