/*
 * Maps the fields of PvE definitions and of tags to the keys of the data tables. The two mappings
 * are independent: a tag takes over no fields from a PvE definition.
 */
#include "game/realm/records/abstract_pve.h"

#include "game/common/records/reward_description.h"
#include "runtime/fields.h"

namespace Pellory {

// Keys are the names in the data, so a member can be renamed without touching them. `avatar_id`,
// `avatar_type` and `biome_id` fill optional members, which can tell an absent value from 0.
// `displayed_troop_id` fills a plain integer that starts as 0 and can't.
void AbstractPve::Describe(Fields<AbstractPve>& fields) {
    fields.Add("id", &AbstractPve::id)
        .Add("name", &AbstractPve::name)
        .Add("energy_cost", &AbstractPve::energyCost)
        .Add("energy_type", &AbstractPve::energyType)
        .Add("attack", &AbstractPve::attack)
        .Add("experience", &AbstractPve::experience)
        .Add("classification", &AbstractPve::classification)
        .Add("scope", &AbstractPve::scope)
        .Add("avatar_id", &AbstractPve::avatarId)
        .Add("avatar_type", &AbstractPve::avatarType)
        .Add("displayed_asset", &AbstractPve::displayedAsset)
        .Add("displayed_preview_banner_asset", &AbstractPve::displayedPreviewBannerAsset)
        .Add("displayed_result_banner_asset", &AbstractPve::displayedResultBannerAsset)
        .Add("displayed_troop_id", &AbstractPve::displayedTroopId)
        .Add("description", &AbstractPve::description)
        .Add("biome_id", &AbstractPve::biomeId)
        .Add("reward_descriptions", &AbstractPve::rewardDescriptions)
        .Add("style", &AbstractPve::style)
        .Add("copy", &AbstractPve::copy); // The tables call texts "copy".
}

void Tag::Describe(Fields<Tag>& fields) {
    fields.Add("tag", &Tag::tag).Add("tag_name", &Tag::tagName).Add("style_settings", &Tag::styleSettings);
}

} // namespace Pellory
