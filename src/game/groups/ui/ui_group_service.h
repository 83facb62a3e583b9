#pragma once

#include "runtime/callback.h"

namespace Pellory {

class GroupDisplaySetting;
struct Group;
struct PelloryGroupMember;

/// The actions that several screens about groups offer. If a call fails, the player is told why.
class UIGroupService {
public:
    /// Asks the group to let the player join. If the player is a member of another group, first asks them whether to
    /// leave it. `onSuccess` runs when the call has succeeded, even if the group has yet to accept the player.
    static void RequestJoin(const Ref<Group>& group, const Ref<GroupDisplaySetting>& settings,
                            const Callback<>& onSuccess = {});
    /// Removes a member from the player's group, after asking the player for confirmation.
    static void Kick(const Ref<PelloryGroupMember>& member, const GroupDisplaySetting& settings,
                     const Callback<>& onSuccess = {});
};

} // namespace Pellory
