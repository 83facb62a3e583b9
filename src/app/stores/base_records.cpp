#include "app/stores/base_records.h"

namespace Nuvo {

void BaseLoginPacket::Describe(Fields<BaseLoginPacket>& fields) {
    fields.Add("refresh_token", &BaseLoginPacket::refreshToken).Add("access_token", &BaseLoginPacket::accessToken);
}

void GameUser::Describe(Fields<GameUser>& fields) {
    fields.Add("user_id", &GameUser::userId)
        .Add("username", &GameUser::username)
        .Add("avatar_id", &GameUser::avatarId)
        .Add("avatar_type", &GameUser::avatarType);
}

void BaseAllyStatsInfo::Describe(Fields<BaseAllyStatsInfo>& fields) {
    fields.Add("count", &BaseAllyStatsInfo::count)
        .Add("max_count", &BaseAllyStatsInfo::maxCount)
        .Add("total_cost", &BaseAllyStatsInfo::totalCost);
}

} // namespace Nuvo
