#pragma once

#include "game/common/toasts/toast_producer.h"
#include "game/events/model/clanchests/clan_reward_store.h"

namespace Pellory {

/// Shows a toast for each crew chest that the player receives. The toast names the sender, if there is one.
class ClanChestToastProducer final : public AbstractToastProducer {
public:
    void StartProducing() override;

private:
    using Chests = Dictionary<int64_t, Ref<UserClanChest>>;

    void OnChestsChanged(const Chests& previousChests);
};

} // namespace Pellory
