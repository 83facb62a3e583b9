#pragma once

#include "game/common/toasts/toast_producer.h"
#include "game/events/model/clanchests/clan_reward_store.h"

namespace Pellory {

/// Announces each chest that the player receives, and whom to thank for it.
class ClanChestToastProducer final : public AbstractToastProducer {
public:
    void StartProducing() override;

private:
    using Chests = Dictionary<int64_t, Ref<UserClanChest>>;

    void OnChestsChanged(const Chests& before);
};

} // namespace Pellory
