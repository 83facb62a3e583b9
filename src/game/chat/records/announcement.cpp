/*
 * Ties the announcement records to the keys of the JSON object that follows the type name in a
 * chat message. Each derived record first takes over the keys of its base with `Inherit` and then
 * adds its own, so a key added to a base reaches the records built on it.
 */
#include "game/chat/records/announcement.h"

#include "runtime/fields.h"

namespace Pellory {

void Announcement::Describe(Fields<Announcement>& fields) {
    fields.Add("message", &Announcement::message);
}

void RallyAnnouncement::Describe(Fields<RallyAnnouncement>& fields) {
    // `Inherit` brings in `message`, the text that the chat displays; the keys below only describe
    // the two sides of the rally.
    fields.Inherit<Announcement>()
        .Add("message_type", &RallyAnnouncement::messageType)
        .Add("initiator_id", &RallyAnnouncement::initiatorId)
        .Add("initiator_name", &RallyAnnouncement::initiatorName)
        .Add("initiator_avatar_type", &RallyAnnouncement::initiatorAvatarType)
        .Add("initiator_avatar_id", &RallyAnnouncement::initiatorAvatarId)
        .Add("target_type", &RallyAnnouncement::targetType)
        .Add("target_id", &RallyAnnouncement::targetId)
        .Add("target_name", &RallyAnnouncement::targetName)
        .Add("target_avatar_type", &RallyAnnouncement::targetAvatarType)
        .Add("target_avatar_id", &RallyAnnouncement::targetAvatarId);
}

void WonderAnnouncement::Describe(Fields<WonderAnnouncement>& fields) {
    fields.Inherit<Announcement>().Add("group_id", &WonderAnnouncement::groupId);
}

void MemberAnnouncement::Describe(Fields<MemberAnnouncement>& fields) {
    fields.Inherit<Announcement>()
        .Add("user_id", &MemberAnnouncement::userId)
        .Add("username", &MemberAnnouncement::username)
        .Add("avatar_type", &MemberAnnouncement::avatarType)
        .Add("avatar_id", &MemberAnnouncement::avatarId);
}

void GroupMemberChangeAnnouncement::Describe(Fields<GroupMemberChangeAnnouncement>& fields) {
    // `MemberAnnouncement` itself inherits from `Announcement`, so this record reads `message`,
    // the four member keys and the two flags.
    fields.Inherit<MemberAnnouncement>()
        .Add("joined", &GroupMemberChangeAnnouncement::joined)
        .Add("kicked", &GroupMemberChangeAnnouncement::kicked);
}

void UserAnnouncement::Describe(Fields<UserAnnouncement>& fields) {
    // This record derives from `Object`, not from `Announcement`, so it has to add `message`
    // itself.
    fields.Add("group_id", &UserAnnouncement::groupId).Add("message", &UserAnnouncement::message);
}

} // namespace Pellory
