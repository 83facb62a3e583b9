#include "game/home/model/home_site.h"

#include "foundation/logging/logging.h"
#include "game/core/records/other_user.h"
#include "game/core/records/user.h"
#include "game/equipment/model/equipment_scout_api.h"
#include "game/events/records/leaderboard_entry.h"
#include "net/remote_client_utility.h"

namespace Pellory {
namespace {

/// Creates a piece of furniture of which only the looks are known.
Ref<UserEquipmentInstance> CreatePieceWithLooks(const UserEquipmentInstanceVisualOnly& visual) {
    const auto piece = New<UserEquipmentInstance>();
    piece->equipmentId = visual.equipmentId;
    piece->styleIdOverride = visual.styleIdOverride;
    piece->isOnlyLookKnown = true;
    return piece;
}

void LogScoutingFailure(const Value&, const std::string& message) {
    Logging::LogError("Equipment scouting is unavailable. Error: {0}", message);
}

} // namespace

std::string HomeSite::Username() const {
    return otherUser->user->username;
}

int64_t HomeSite::AvatarId() const {
    return otherUser->user->avatarId;
}

std::optional<int> HomeSite::TownhallLevel() const {
    return otherUser->user->townhallLevel;
}

std::optional<int64_t> HomeSite::Score() const {
    return otherUser->userLeaderboardInfo ? std::optional(otherUser->userLeaderboardInfo->score) : std::nullopt;
}

std::optional<int64_t> HomeSite::Rank() const {
    return otherUser->userLeaderboardInfo ? otherUser->userLeaderboardInfo->rank : std::nullopt;
}

void HomeSite::DownloadEquipment() {
    EquipmentScoutAPI::GetEquippedEquipmentForUser(
        otherUser->user->userId, {this, &HomeSite::OnEquipmentScouted},
        RemoteClientUtility::GetDefaultFailureCallback<Value>(&LogScoutingFailure));
}

void HomeSite::OnEquipmentScouted(const EquipmentScoutingPacket& packet) {
    // Visitors only see the main rooms, and no two of these have a slot with the same id. So the rooms to which the
    // slots belong don't matter.
    EquippedSlots slots;
    for (const auto& [entityType, entities] : packet) {
        for (const auto& [entityId, visuals] : entities) {
            for (const auto& [slotId, visual] : visuals) {
                if (visual)
                    slots.Set(slotId, CreatePieceWithLooks(*visual));
            }
        }
    }
    equipment = std::move(slots);
    OnEquipmentLoaded.Invoke(*equipment);
}

} // namespace Pellory
