/*
 * Keeps the paths in one set, which is built on the first call and then shared by all callers.
 * Some entries end with a slash and others don't, so each has to be spelled exactly like the path
 * that the call itself uses. A path that is spelled differently simply isn't found, without any
 * error.
 */
#include "game/core/api/insistent_calls.h"

namespace Pellory {

const HashSet<std::string>& InsistentCalls() {
    // The set compares whole strings: "game/hero/hire/" is in it, but "game/hero/hire" and the
    // folder "game/hero/" are not. When the path of a call changes, change it here too, as with
    // "game/user/select_avatar/" in `UserAPI`.
    static const HashSet<std::string> paths{
        "game/ally/buy_ally/",
        "game/city/speedup_building_construction/",
        "game/city/speedup_building_construction_token/",
        "game/city/speedup_land_exploration/",
        "game/city/speedup_land_exploration_token/",
        "game/city/start_building_construction/",
        "game/city/start_land_exploration/",
        "game/equipment/hero/apply_xp_and_upgrade_progression_level",
        "game/equipment/hero/buy",
        "game/equipment/hero/increase_xp_with_energy",
        "game/equipment/land/apply_xp_and_upgrade_progression_level",
        "game/equipment/land/buy",
        "game/equipment/land/increase_xp_with_energy",
        "game/gift/send_gift_request/",
        "game/group/create_group/",
        "game/hero/feed_experience_items/",
        "game/hero/heal_hero_v2/",
        "game/hero/hire/",
        "game/hero/rank_up/",
        "game/hero/speedup_hero_heal",
        "game/hero/speedup_hero_heal_with_tokens",
        "game/hero/speedup_tier_up/",
        "game/hero/speedup_tier_up_with_resources",
        "game/hero/speedup_tier_up_with_tokens/",
        "game/hero/tier_up/",
        "game/item/purchase_items_with_points/",
        "game/message/post_user_comment/",
        "game/message/send_group_combat_result/",
        "game/message/send_group_scout_result/",
        "game/message/v2/send_cross_global_chat/",
        "game/message/v2/send_global_message/",
        "game/message/v2/send_group_chat/",
        "game/private_message/send_private_message/",
        "game/purchase/buy_local_store_product/",
        "game/purchase/speedup_product_cooldown_with_points/",
        "game/purchase/speedup_product_cooldown_with_tokens/",
        "game/requirement/complete_research_with_points/",
        "game/requirement/speedup_research_with_tokens/",
        "game/requirement/start_research/",
        "game/resource/use_energy_items/",
        "game/resource/use_resource_tokens/",
        "game/shard/transfer_user/",
        "game/user/consume_rename_token/",
        "game/user/select_avatar/",
        "game/world/apply_instant_spell",
    };
    // The reference stays valid after the return because the set is static.
    return paths;
}

} // namespace Pellory
