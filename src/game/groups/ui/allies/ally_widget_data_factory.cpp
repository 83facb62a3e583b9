/*
 * Translates an ally record into the widget data that the list cells and the detail view share.
 * `PopulateAllyData` first looks up the latest record, then writes the users, the hero, the flags
 * and the cost from it. The detail view passes the same dictionary at every update, so values from
 * an earlier call must be overwritten, including those in the nested user dictionaries, which are
 * reused.
 */
#include "game/groups/ui/allies/ally_widget_data_factory.h"

#include "foundation/localization/localization_utility.h"
#include "game/common/attributes/attribute_view_extensions.h"
#include "game/common/ui/user_widget_data_factory.h"
#include "game/groups/model/ally_store.h"
#include "game/groups/records/ally.h"
#include "game/heroes/records/hero_stats.h"
#include "game/heroes/ui/hero_widget_data_factory.h"
#include "game/inventory/model/resource_utility.h"

namespace Pellory {
namespace {

/// Returns the dictionary under this key. Creates it if there is none.
DictionaryRef GetOrAddDictionary(const DictionaryRef& data, const char* key) {
    // This is a reference, so the assignment below puts the new dictionary into `data` itself.
    Value& dictionary = data[key];
    if (!dictionary.IsDictionary())
        dictionary = DictionaryRef();
    return dictionary.AsDictionary();
}

} // namespace

void AllyWidgetDataFactory::PopulateAllyData(const DictionaryRef& data, const Ref<Ally>& ally,
                                             bool initiallyHiredByMe) {
    // The caller's own reference stays as it was, so callers that need the newer record must look
    // it up themselves.
    const Ref<Ally> latest = AllyExtension::GetUpdatedAlly(ally);
    data["data_identifier"] = AllyExtension::GetKey(*latest).ToString();
    // The buttons hand over these lists as arguments, which is why the callbacks in
    // `AllyListPopulator` receive the ally.
    for (const char* key : {"view_params", "hire_params", "drop_params"})
        data[key] = ListRef{latest};

    UserWidgetDataFactory::PopulateUserPreview(GetOrAddDictionary(data, "ally_user"), AllyExtension::ToUser(*latest));
    // In widget data, an ally "follows" their `owner`, the player who has hired them.
    const DictionaryRef followedUser = GetOrAddDictionary(data, "followed_user");
    if (latest->owner) {
        UserWidgetDataFactory::PopulateUserPreview(followedUser, latest->owner);
    } else {
        // The dictionary may still hold the owner from an earlier call. Without these blanks, an
        // ally who has just been dropped would still show the name and avatar of their former
        // owner.
        const DictionaryRef emptyPreview{
            {"username_text", ""}, {"group_tag_text", ""}, {"is_in_group", false}, {"avatar", nullptr}};
        for (const auto& [key, value] : emptyPreview)
            followedUser[key] = value;
    }

    data["roomy_name_text"] = AllyExtension::GetName(*latest);
    HeroWidgetDataFactory::PopulateHeroPreviewData(data, /*heroType=*/latest->allyId, /*isPveHero=*/false);
    for (const char* stat : AbstractHeroStats::INFLUENCE_STATS)
        data[std::string(stat) + "_text"] =
            FormatMultiplier(static_cast<float>(AllyExtension::GetMultiplier(*latest, stat)));
    // No view uses this value now, nor "value_aid_number".
    data["was_initially_following_you"] = initiallyHiredByMe;
    data["is_following_you"] = AllyExtension::IsHiredByMe(*latest);
    data["is_following_anyone"] = AllyExtension::IsHired(*latest);
    data["is_your_razeze"] = AllyExtension::IsOfferedByMe(*latest);
    // With three slots, two hired allies leave a place and three don't.
    data["has_place"] = AllyService::GetAllyCount() < AllyService::GetAllySlots();
    data["cost_text"] =
        LocalizationUtility::FormatDecimal(latest->cost, /*shortenFromThisNumber=*/NameOfNumber::M_MILLION);
    data["cost_icon_address"] = ResourceUtility::GetIconName(AllyExtension::costResource);
    data["value_aid_number"] = 0;
}

std::string AllyWidgetDataFactory::FormatMultiplier(float basisPoints) {
    // The plus sign is added whatever the value is, so a multiplier of zero gets one too.
    return "+" + AttributeDisplayRuleExtensions::ApplyRule(AttributeDisplayRule::DisplayPercent, basisPoints);
}

} // namespace Pellory
