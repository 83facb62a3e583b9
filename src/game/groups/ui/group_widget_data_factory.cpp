/*
 * Translates groups, roles, members and leaderboard entries into the keys and texts that widgets
 * show. Each method writes into a dictionary passed by the caller and keeps no state of its own.
 * `PopulateGroup` and `PopulateGroupMember` also ask `GroupService` about the player, so their
 * output goes stale when the player's membership or role changes, and the caller has to fill the
 * data again. Where a value is missing or withheld, its key still gets an empty text or a
 * placeholder.
 */
#include "game/groups/ui/group_widget_data_factory.h"

#include "foundation/localization/localization_service.h"
#include "foundation/localization/localization_utility.h"
#include "game/common/ui/widgets/avatar_widget_populator.h"
#include "game/events/records/leaderboard_entry.h"
#include "game/groups/model/group_service.h"
#include "game/groups/records/group.h"
#include "game/groups/records/pellory_group_member.h"
#include "game/groups/ui/group_display_setting.h"
#include "game/realm/model/realm_utility.h"
#include "runtime/culture.h"

namespace Pellory {
namespace {

std::string TextOr(const std::string& text, const LocalizedString& fallback) {
    return text.empty() ? std::string(fallback) : text;
}

// Requires `lastLoggedIn` to be set, since it is dereferenced here. `PopulateGroupMember` checks
// that first.
std::string TimeSinceLastLogin(const PelloryGroupMember& member) {
    return LocalizationService::CurrentCultureInfo().ToLower(
        LocalizationUtility::TimestampToTimeSince(*member.lastLoggedIn));
}

} // namespace

void GroupWidgetDataFactory::PopulateGroupPreview(const DictionaryRef& data, const Ref<Group>& group) {
    data["group_tag_text"] = TextOr(group ? group->tag : "", "???");
    data["group_name_text"] = TextOr(group ? group->name : "", "Not yet in a crew");
    data["description_text"] = group ? group->description : "";
    data["member_count_text"] = group ? ToText(group->memberCount) : "";
}

// Unlike `PopulateGroupPreview`, needs a group that isn't null.
void GroupWidgetDataFactory::PopulateGroup(const DictionaryRef& data, const Ref<Group>& group) {
    PopulateGroupPreview(data, group);
    const bool isMemberOrPending = GroupService::IsMyGroup(group->id, /*includePending=*/true);
    const bool isInAnyGroup = GroupService::IsInGroup();
    // `IsPendingInGroup` isn't asked about a particular group, so it counts only together with the
    // check for this one. A player waiting for this group gets pending true and member false. For
    // a group that isn't theirs, both are false.
    const bool isPending = isMemberOrPending && GroupService::IsPendingInGroup();
    data["is_in_group"] = isInAnyGroup;
    data["is_member_or_pending"] = isMemberOrPending;
    data["is_member"] = isMemberOrPending && !isPending;
    data["is_pending"] = isPending;
    // In contrast to "can_apply_join", "can_join" stays true while the player's request is pending. No view uses these
    // two keys now.
    data["can_join"] = group->allowJoin && !isInAnyGroup;
    data["can_apply_join"] = group->allowJoin && !isInAnyGroup && !isPending;
    data["is_join_allowed"] = group->allowJoin;
    data["is_join_auto_accepting"] = group->autoAcceptJoin;
    // Writes 0 if there is no limit, so a view has to look at `has_member_limit` to know whether
    // the number means anything.
    data["member_limit_text"] = group->memberLimit.value_or(0);
    data["has_member_limit"] = group->memberLimit.has_value();
    data["is_full"] = GroupExtension::IsFull(*group);
}

void GroupWidgetDataFactory::PopulateGroupLeaderboard(const DictionaryRef& data,
                                                      const Ref<LeaderboardGroupDataItem>& entry,
                                                      const GroupDisplaySetting& settings) {
    // With `NONE`, numbers are never shortened.
    const auto writeNumber = [&](const char* key, std::optional<uint64_t> number) {
        // The test is on the optional and not on the number, so a score of 0 is still written as a
        // number.
        data[key] = number ? LocalizationUtility::FormatDecimal(*number, /*shortenFromThisNumber=*/NameOfNumber::NONE)
                           : std::string(settings.noDataString);
    };
    writeNumber("leaderboard_score_text", entry ? std::optional(entry->score) : std::nullopt);
    writeNumber("leaderboard_rank_text", entry ? std::optional<uint64_t>(entry->rank) : std::nullopt);
}

void GroupWidgetDataFactory::PopulateGroupRole(const DictionaryRef& data, const Group& group, const GroupRole& role,
                                               int memberCount) {
    // The style contains the address of the role's icon, if there is one.
    role.style.CopyTo(data);
    const std::optional<int> limit = GroupExtension::GetRoleLimit(group, role);
    // Written after the style is copied, so these values replace any under the same keys in the
    // style.
    data["name_text"] = role.name;
    data["description_text"] = role.description;
    data["member_count"] = memberCount;
    data["has_member_cap"] = limit.has_value();
    data["member_cap_text"] = limit ? ToText(*limit) : std::string();
    // The role of new members has no icon.
    data["has_role_icon"] = !GroupRoleExtension::IsStarting(role);
}

void GroupWidgetDataFactory::PopulateGroupMember(const DictionaryRef& data, const Ref<PelloryGroupMember>& member) {
    // The player's permissions apply to their own group, so for members of other groups this gives
    // false, whatever the player's role allows.
    const auto hasPermission = [isOfOwnGroup = GroupService::IsMyGroup(member->groupId)](GroupRolePower power) {
        return isOfOwnGroup && GroupService::HasPermission(power);
    };
    const bool isLowerRanked = GroupService::CanAdministrateRole(member->role);
    const bool canLocate =
        hasPermission(GroupRolePower::VIEW_MEMBER_LOCATION) && PelloryGroupMemberExtension::HasLocation(*member);
    const bool canViewLastLogin = hasPermission(GroupRolePower::VIEW_MEMBER_LAST_LOGIN) && member->lastLoggedIn;
    // Both the lower rank and the permission are needed: a player with `KICK` still gets false for
    // a member whose role they can't administrate.
    data["can_change_role"] = isLowerRanked && hasPermission(GroupRolePower::CHANGE_ROLE);
    data["can_kick"] = isLowerRanked && hasPermission(GroupRolePower::KICK);
    data["can_locate"] = canLocate;
    data["can_view_last_login"] = canViewLastLogin;
    for (const char* params : {"change_role_params", "kick_params", "locate_params"})
        data[params] = ListRef{member};

    data["username_text"] = member->username;
    data["avatar"] = AvatarWidgetPopulator::PopulateWidgetData(member->avatarId, /*context=*/member);
    // `canLocate` includes `HasLocation`, and the coordinates are dereferenced only when it is
    // true.
    data["location_text"] = canLocate ? RealmUtility::FormatCoordinate(*member->x, *member->y) : std::string();
    data["last_login_text"] = canViewLastLogin ? TimeSinceLastLogin(*member) : std::string();
    // `online` is null if the server hasn't sent it.
    data["is_online"] = canViewLastLogin ? Value(member->online) : Value(false);
}

} // namespace Pellory
