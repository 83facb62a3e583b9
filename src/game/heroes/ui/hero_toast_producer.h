#pragma once

#include "game/common/toasts/toast_producer.h"
#include "runtime/dictionary.h"
#include "runtime/namespaces.h"

namespace Pellory {

struct HeroHealingTimer;
struct HeroTierTimer;
struct UserHero;

/// Shows a toast when a hero has recovered, has gained a tier or a level, or has moved in, moved out or changed rooms.
class HeroToastProducer final : public AbstractToastProducer {
public:
    void StartProducing() override;

private:
    void ProduceToastForHeroHealing(const Dictionary<int64_t, Ref<HeroHealingTimer>>& changes);
    void ProduceToastForHeroTierUp(const Dictionary<int64_t, Ref<HeroTierTimer>>& changes);
    void ProduceToastForHeroUpdates(const Dictionary<int, Ref<UserHero>>& changes);
};

} // namespace Pellory
