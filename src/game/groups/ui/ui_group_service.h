#pragma once

#include "runtime/callback.h"

namespace Nuvo {
struct ViewLayerPair;
}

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
    /// In place of the screens that led there, which offer a member nothing.
    static void PresentJoinedGroup(const ViewLayerPair& groupInfoView, int groupId);
    /// Asks first.
    static void Kick(const Ref<PelloryGroupMember>& member, const GroupDisplaySetting& settings,
                     const Callback<>& onSuccess = {});
};

} // namespace Pellory
