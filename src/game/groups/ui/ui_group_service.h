#pragma once

#include "runtime/callback.h"

namespace Pellory {

class GroupDisplaySetting;
struct Group;
struct PelloryGroupMember;

/// What several screens of groups offer. A refusal is shown to the player.
class UIGroupService {
public:
    /// A member of another group is first asked whether to leave that. `onSuccess` runs whether the group has accepted
    /// the player at once or will decide.
    static void RequestJoin(const Ref<Group>& group, const Ref<GroupDisplaySetting>& settings,
                            const Callback<>& onSuccess = {});
    /// Asks first.
    static void Kick(const Ref<PelloryGroupMember>& member, const GroupDisplaySetting& settings,
                     const Callback<>& onSuccess = {});
};

} // namespace Pellory
