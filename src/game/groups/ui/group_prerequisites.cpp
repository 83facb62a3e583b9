/*
 * Supplies the text, number and verdict for two kinds of condition, one on the player's role and
 * one on their number of allies. The display methods take a single leaf and return an empty string
 * or 0 if it lacks an id or operand. The verdict comes from the rule itself, which asks a callback
 * here for the number to compare.
 */
#include "game/groups/ui/group_prerequisites.h"

#include "game/common/pellory_view_constants.h"
#include "game/groups/model/ally_store.h"
#include "game/groups/model/group_store.h"
#include "game/groups/records/group.h"
#include "game/groups/records/group_role.h"
#include "runtime/format.h"

namespace Pellory {
namespace {

Ref<GroupRole> RoleOf(const BasicPrerequisite& leaf) {
    return leaf.HasIdAndOperand() ? GroupExtension::GetGroupRole(*leaf.operand) : nullptr;
}

int OwnRoleOr(int fallback) {
    const Ref<UserGroupInfo>& membership = GroupStore::Instance().groupInfo;
    return membership ? membership->role : fallback;
}

} // namespace

std::string ClanRanksPrerequisiteGroupFactory::GetPrerequisiteName(const BasicPrerequisite& leaf) const {
    const Ref<GroupRole> role = RoleOf(leaf);
    return role ? role->name : std::string();
}

int64_t ClanRanksPrerequisiteGroupFactory::GetPrerequisiteValue(const BasicPrerequisite& leaf) const {
    return leaf.HasIdAndOperand() ? OwnRoleOr(0) : 0;
}

std::string ClanRanksPrerequisiteGroupFactory::GetPrerequisiteAssetName(const BasicPrerequisite& leaf) const {
    const Ref<GroupRole> role = RoleOf(leaf);
    return role ? role->style.Get("role_icon_address").ToString() : std::string();
}

// Ignores the id, since the player has one role whatever the condition names. Without a membership
// the callback gives `NO_ROLE`, whereas `GetPrerequisiteValue` gives 0.
PrerequisiteEvalResult ClanRanksPrerequisiteGroupFactory::EvalPrerequisite(const BasePrerequisite& rule) const {
    return rule.EvalById([](int) { return OwnRoleOr(GroupRole::NO_ROLE); });
}

std::string AllyCountPrerequisiteGroupFactory::GetPrerequisiteName(const BasicPrerequisite& leaf) const {
    return leaf.HasIdAndOperand() ? Format("{0} Allies", leaf.operand) : std::string();
}

int64_t AllyCountPrerequisiteGroupFactory::GetPrerequisiteValue(const BasicPrerequisite& leaf) const {
    return leaf.HasIdAndOperand() ? AllyService::GetAllyCount() : 0;
}

// With three allies, id 0 gives 3 and id 7 gives 0, so a condition with another id is compared as
// if there were no allies.
PrerequisiteEvalResult AllyCountPrerequisiteGroupFactory::EvalPrerequisite(const BasePrerequisite& rule) const {
    return rule.EvalById([](int id) { return id == 0 ? AllyService::GetAllyCount() : 0; });
}

std::optional<ListRef>
AllyCountPrerequisiteGroupFactory::GetPrerequisiteNotMetActionParams(const BasicPrerequisite&) const {
    return ViewLayerPairExtension::ToViewParams(PelloryViewConstants::Instance().viewAllyDialog);
}

} // namespace Pellory
