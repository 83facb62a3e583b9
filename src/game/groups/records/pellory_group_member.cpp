/*
 * Reads the members of groups and derives from them what the member lists need: position, avatar,
 * user record and sort order. A `PelloryGroupMember` holds only its own data, so some helpers take
 * the rest from elsewhere: `IsPlayer` from the user store, `GetAvatar` from the game's tables and
 * `ToUser` from the group that the caller passes.
 */
#include "game/groups/records/pellory_group_member.h"

#include "foundation/localization/localization_service.h"
#include "game/core/records/user.h"
#include "game/core/stores/user_store.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/groups/records/group.h"
#include "game/inventory/records/counter_unit.h"
#include "runtime/culture.h"
#include "runtime/fields.h"
#include "runtime/sort.h"

namespace Pellory {

void PelloryGroupMember::Describe(Fields<PelloryGroupMember>& fields) {
    fields.Add("user_id", &PelloryGroupMember::userId)
        .Add("username", &PelloryGroupMember::username)
        .Add("role", &PelloryGroupMember::role)
        .Add("last_logged_in", &PelloryGroupMember::lastLoggedIn)
        .Add("online", &PelloryGroupMember::online)
        .Add("group_id", &PelloryGroupMember::groupId)
        .Add("group_name", &PelloryGroupMember::groupName)
        .Add("townhall_level", &PelloryGroupMember::townhallLevel)
        .Add("power", &PelloryGroupMember::power)
        .Add("world_id", &PelloryGroupMember::worldId)
        .Add("x", &PelloryGroupMember::x)
        .Add("y", &PelloryGroupMember::y)
        .Add("title", &PelloryGroupMember::title)
        .Add("avatar_id", &PelloryGroupMember::avatarId)
        .Add("avatar_type", &PelloryGroupMember::avatarType);
}

// Needs both coordinates, since `HasLocation` guards the two dereferences below. The result lacks
// the world, so callers that need it must look at `worldId` too.
std::optional<RealmCoordinate> PelloryGroupMemberExtension::GetRealmCoordinate(const PelloryGroupMember& member) {
    if (!HasLocation(member))
        return std::nullopt;
    return RealmCoordinate{*member.x, *member.y};
}

bool PelloryGroupMemberExtension::IsPlayer(const PelloryGroupMember& member) {
    return member.userId == UserStore::Instance().UserId();
}

Ref<AvatarCounterUnit> PelloryGroupMemberExtension::GetAvatar(const PelloryGroupMember& member) {
    return TechTreeStore::Tables().items[member.avatarId].As<AvatarCounterUnit>();
}

Ref<User> PelloryGroupMemberExtension::ToUser(const PelloryGroupMember& member, const Group& group) {
    // Without this check, the user could get the tag of one group together with the id of another.
    if (member.groupId != group.id)
        throw ArgumentError("Member is not in group");
    const Ref<User> user = User::Of(member);
    // The member's record has no tag, which is why the caller must supply the group.
    user->groupTag = group.tag;
    user->groupId = member.groupId;
    user->power = member.power;
    return user;
}

int PelloryGroupMemberExtension::Compare(const PelloryGroupMember& a, const PelloryGroupMember& b) {
    // Lower role numbers are more senior, so the natural order puts them first: role 1 comes
    // before role 4.
    if (a.role != b.role)
        return Engine::Compare(a.role, b.role);
    // The arguments are swapped to put higher power first. If `a` has 900 and `b` has 500, 500 is
    // compared with 900 and `a` comes first.
    if (a.power && b.power && a.power != b.power)
        return Engine::Compare(b.power, a.power);
    // Uses the current culture, so names follow the alphabetical order of that language and not
    // that of their character codes.
    return LocalizationService::CurrentCultureInfo().Compare(a.username, b.username);
}

// `DropMissing` runs once the fields are read and removes null entries, so code that goes through
// `members` right after reading needs no null checks. The two counts are left as they were read
// and needn't match the size of the list.
void GroupMemberInfo::Describe(Fields<GroupMemberInfo>& fields) {
    fields.Add("members", &GroupMemberInfo::members)
        .Add("online_member_count", &GroupMemberInfo::onlineMemberCount)
        .Add("join_request_count", &GroupMemberInfo::joinRequestCount)
        .AfterRead(&GroupMemberInfo::DropMissing);
}

void GroupMembersPacket::Describe(Fields<GroupMembersPacket>& fields) {
    fields.Add("group_members", &GroupMembersPacket::groupMembers).AfterRead(&GroupMembersPacket::DropMissing);
}

} // namespace Pellory
