/*
 * Fills a view with two reward details, one for crew chest keys and one for crew chest experience.
 * Both come from the factory that also describes ordinary rewards, and they are filled once, when
 * populating starts.
 */
#include "engine/data/type_registry.h"
#include "game/common/ui/rewards/reward_detail_widget_data_factory.h"
#include "game/common/ui/view_widget_populator.h"
#include "game/events/model/clanchests/clan_chest_reward_detail_factories.h"

namespace Pellory {
namespace {

/// Explains the keys and the experience that players get by opening crew chests.
class GiftDetailViewPopulator final : public ViewWidgetPopulator {
protected:
    void StartRuntimePopulating() override;
};

} // namespace

void GiftDetailViewPopulator::StartRuntimePopulating() {
    // Both details are built with the same options: no amount, and no count of what the player
    // owns, since the view explains the rewards in general.
    const auto detailOf = [](RewardType type, int id) {
        return RewardDetailWidgetDataFactory::GetRewardDetailWidgetData(/*data=*/{}, type, id, /*amount=*/{},
                                                                        /*showOwnedCount=*/false);
    };
    using Keys = ClanChestKeyRewardDetailFactory;
    using Experience = ClanChestExperienceRewardDetailFactory;
    widgetData["clan_chest_keys"] = detailOf(Keys::CLAN_CHEST_KEY_REWARD_TYPE, Keys::CLAN_CHEST_KEY_REWARD_ID);
    widgetData["clan_chest_experience"] =
        detailOf(Experience::CLAN_CHEST_EXPERIENCE_REWARD_TYPE, Experience::CLAN_CHEST_EXPERIENCE_REWARD_ID);
    // Comes last, when both entries are in place.
    SetDirty();
}

const Registration giftDetailViewPopulator([](TypeRegistry& types) { types.Add<GiftDetailViewPopulator>(); });

} // namespace Pellory
