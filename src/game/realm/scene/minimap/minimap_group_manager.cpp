/*
 * Places a pointer at the home of each crewmate whose location is known, and opens a profile when
 * one is selected. `UpdateMemberPointers` first collects the members to show, then drops the
 * pointers of all others, and then refreshes the rest. A pointer carries just the user id in
 * `modelId`, so a selection looks the member up in `GroupStore` again and works with the current
 * data.
 */
#include "engine/data/type_registry.h"
#include "game/groups/model/group_store.h"
#include "game/groups/records/group.h"
#include "game/groups/records/pellory_group_member.h"
#include "game/inventory/records/counter_unit.h"
#include "game/profile/ui/profile_mini_populator.h"
#include "game/realm/model/realm_utility.h"
#include "game/realm/scene/minimap/abstract_minimap_manager.h"
#include "game/realm/scene/minimap/minimap_pointers.h"
#include "game/realm/scene/pointers/realm_ui_canvas_controller.h"
#include "runtime/fields.h"
#include "ui/views/view_layer_pair.h"
#include "ui/views/view_manager.h"

namespace Pellory {
namespace {

/// Shows on the minimap where the other members of the player's crew live.
class MinimapGroupManager final : public AbstractMinimapManager {
public:
    static void Describe(Fields<MinimapGroupManager>& fields);

protected:
    void Start() override;
    void Cleanup() override { memberPointers.Clear(); }
    void OnCameraMoved() override;

private:
    void UpdateMemberPointers();
    /// Opens the crewmate's profile.
    void OnMemberPointerSelected(MinimapPointer& pointer);

    // Filled through the field that `Describe` registers, and passed to `ViewManager` when a
    // pointer is selected.
    ViewLayerPair memberInfoView;
    /// The keys are user ids.
    MinimapPointers<int> memberPointers;
};

using Member = PelloryGroupMemberExtension;

// Prefers the thumbnail, and takes the foreground picture if the thumbnail's name is empty.
// Without an avatar there is no picture, and `UpdateIcon` gets an empty optional.
std::optional<std::string> PictureOf(const PelloryGroupMember& member) {
    const Ref<AvatarCounterUnit> avatar = Member::GetAvatar(member);
    if (!avatar)
        return std::nullopt;
    return avatar->thumbnailAsset.empty() ? avatar->foregroundAsset : avatar->thumbnailAsset;
}

} // namespace

void MinimapGroupManager::Start() {
    observations.Observe(GroupStore::Instance().groupMemberInfo, {this, &MinimapGroupManager::UpdateMemberPointers});
    UpdateMemberPointers();
}

void MinimapGroupManager::UpdateMemberPointers() {
    const Ref<GroupMemberInfo> info = GroupStore::Instance().groupMemberInfo;
    // Stays empty if there is no member info, so `KeepOnly` below then removes all pointers. If a
    // user id occurs twice, the later member counts.
    Dictionary<int, Ref<PelloryGroupMember>> shownMembers;
    if (info) {
        // `MinimapDiscoveryManager` shows the player's own home.
        for (const Ref<PelloryGroupMember>& member : info->members) {
            // Members without a location must be left out here, because the loop below
            // dereferences their coordinate without a check.
            if (Member::HasLocation(*member) && !Member::IsPlayer(*member))
                shownMembers.Set(member->userId, member);
        }
    }
    memberPointers.KeepOnly([&](int userId) { return shownMembers.Contains(userId); });
    for (const auto& [userId, member] : shownMembers) {
        const auto setUp = [&](MinimapPointer& newPointer) {
            newPointer.modelId = member->userId;
            newPointer.pointerSelected = {this, &MinimapGroupManager::OnMemberPointerSelected};
        };
        const Handle<MinimapPointer> pointer =
            memberPointers.GetOrSpawn(userId, *Canvases().minimapGroupMemberPointerObjectPool, setUp);
        if (!pointer)
            continue;
        // Icon and position are set on every update and not in `setUp`, so that a new avatar or a
        // moved home also reaches a pointer that already exists.
        pointer->UpdateIcon(PictureOf(*member));
        pointer->worldPosition = RealmUtility::GetTileCenterPosition(*Member::GetRealmCoordinate(*member));
        PlaceOnCanvas(*pointer);
    }
}

void MinimapGroupManager::OnCameraMoved() {
    for (const auto& [userId, pointer] : memberPointers)
        PlaceOnCanvas(*pointer);
}

void MinimapGroupManager::OnMemberPointerSelected(MinimapPointer& pointer) {
    const GroupStore& store = GroupStore::Instance();
    // Both are needed: the info holds the member, and the group is needed to turn the member into
    // a user for the profile.
    const Ref<GroupMemberInfo> info = store.groupMemberInfo;
    const Ref<Group> group = store.group;
    if (!info || !group)
        return;
    const int userId = pointer.modelId;
    // Compares the `userId` of each member. The member may have left the crew since the pointer
    // was set up, and then nothing opens.
    const auto found = std::ranges::find(info->members, userId, &PelloryGroupMember::userId);
    if (found == info->members.end())
        return;
    const PelloryGroupMember& member = **found;
    // A late answer may have brought the members of a crew that the player has already left.
    const bool isInCrew = member.groupId == std::optional<int>(store.activeGroupId);
    // The location is checked again because the member data may have changed since the pointer was
    // placed, and the call below dereferences the coordinate.
    if (!isInCrew || !Member::HasLocation(member))
        return;
    ViewManager::Instance().PresentView(
        memberInfoView,
        ProfileMiniPopulator::BuildArgs(Member::ToUser(member, *group), *Member::GetRealmCoordinate(member)));
}

void MinimapGroupManager::Describe(Fields<MinimapGroupManager>& fields) {
    fields.Inherit<AbstractRealmSceneObjectManager>().Add("memberInfoView", &MinimapGroupManager::memberInfoView);
}

const Registration minimapGroupManager([](TypeRegistry& types) { types.Add<MinimapGroupManager>(); });

} // namespace Pellory
