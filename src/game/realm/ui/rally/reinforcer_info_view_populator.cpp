/*
 * Shows a march with its hero and lets the player send the march back. The view first fills
 * `widgetData` from the march in its arguments, then follows that march's key in `RealmStore`. A
 * change swaps in the stored march and fills the data again, while the hero's record stays the one
 * passed at the start. The view closes when the march is returning or gone from the store, or when
 * sending it back has succeeded.
 */
#include "game/realm/ui/rally/reinforcer_info_view_populator.h"

#include "engine/data/type_registry.h"
#include "game/common/toasts/pellory_toast_manager.h"
#include "game/heroes/records/hero_tier.h"
#include "game/heroes/records/user_hero.h"
#include "game/heroes/ui/hero_widget_data_factory.h"
#include "game/realm/model/calls/world_service.h"
#include "game/realm/model/marches/march_extension.h"
#include "game/realm/model/realm_store.h"
#include "game/realm/ui/march/march_widget_data.h"
#include "runtime/fields.h"

namespace Pellory {

ListRef ReinforcerInfoViewPopulator::BuildArgs(const Ref<March>& march, const Ref<UserHeroShallow>& hero) {
    return {march, hero};
}

void ReinforcerInfoViewPopulator::RuntimeInitialize() {
    AddCallback("on_sendback", &ReinforcerInfoViewPopulator::OnSendBack);
    AddCallback("on_ability_detail", [this](const ListRef& args) {
        HeroWidgetDataFactory::ViewHeroAbilityPopup(args, *GetViewController(), abilityDetailViewAddress.viewAddress);
    });
}

void ReinforcerInfoViewPopulator::RuntimeSetup(const ListRef& args) {
    ReadArguments(args, reinforcingMarch, reinforcersHero);
}

void ReinforcerInfoViewPopulator::StartRuntimePopulating() {
    if (!reinforcingMarch)
        return DismissView();
    PopulateMarch();
    // `OnMarchUpdate` also runs at once, so a march that left the store before the view opened
    // closes it right away.
    CallNowAndOnChange(&ReinforcerInfoViewPopulator::OnMarchUpdate,
                       KeyIn(RealmStore::Instance().marches, reinforcingMarch->Key()));
}

void ReinforcerInfoViewPopulator::OnMarchUpdate() {
    const Ref<March> march = RealmStore::Instance().marches.Get(reinforcingMarch->Key());
    if (!march || march->Returning())
        return DismissView();
    // The new object replaces the old one only after the null check, so `PopulateMarch` and
    // `OnSendBack` can dereference `reinforcingMarch`.
    reinforcingMarch = march;
    PopulateMarch();
}

void ReinforcerInfoViewPopulator::PopulateMarch() {
    const March& march = *reinforcingMarch;
    widgetData["avatar"] = MarchWidgetData::Avatar(march.InitiatorAvatarInfo(), /*tapArgument=*/reinforcingMarch);
    widgetData["player_name"] = march.ownerUsername;
    widgetData["group_tag"] = march.OwnerGroupTag();
    widgetData["razeze_status"] = MarchExtension::GetMarchShortDescription(march);
    widgetData["is_march_arrived"] = march.IsStationing();
    widgetData["is_sendbackable"] = MarchExtension::IsSendbackable(march);
    widgetData["razeze_avatar_address"] = march.PrimaryHeroTierDisplayedAsset();
    PopulateHero();
}

void ReinforcerInfoViewPopulator::PopulateHero() {
    const Ref<HeroTier> tierRow = reinforcingMarch->PrimaryHeroTier();
    // Name, hero type and abilities come from the march's tier row even if the hero's record is
    // there. Without a row, the name is empty and the ability list has no entries.
    const int heroType = tierRow ? tierRow->heroType : 0;
    // These values remain if there is neither a record nor a tier row. The rank also stays 1 when
    // only the row is known, and the abilities are then built for rank 1.
    int tier = 0, rank = 1, level = 1, power = 0;
    if (reinforcersHero) {
        tier = reinforcersHero->heroTier;
        rank = reinforcersHero->heroRank;
        level = reinforcersHero->level;
        power = UserHeroShallowExtension::GetTotalInfluenceStat(*reinforcersHero);
    } else if (tierRow) {
        // The server hasn't sent the hero's record, so the level comes from the march.
        const Ref<RealmComponent> hero = MarchExtension::GetPrimaryHeroComponent(*reinforcingMarch);
        tier = tierRow->heroTier;
        // A missing component and a component without a level both give level 1. A level too large
        // for `int` is clamped and doesn't wrap around. The power below is computed from this
        // level.
        level = hero ? SaturatingCast<int>(hero->level.value_or(1)) : 1;
        power = UserHeroStats::GetTotalInfluenceStat(heroType, tier, level);
    }
    const ListRef abilities;
    if (tierRow)
        HeroWidgetDataFactory::PopulateHeroAbilityIconList(abilities, heroType, tier, rank);
    widgetData["razeze_name"] = tierRow ? tierRow->name : "";
    widgetData["razeze_level"] = level;
    widgetData["razeze_tier"] = tier;
    widgetData["razeze_power"] = power;
    widgetData["razeze_ability_list"] = abilities;
}

void ReinforcerInfoViewPopulator::OnSendBack() {
    WorldService::SendbackOtherUserMarch(
        reinforcingMarch->GetMarchType(), reinforcingMarch->objectId,
        [self = Handle<ReinforcerInfoViewPopulator>(this)](const Value&) {
            if (self)
                self->DismissView();
        },
        [](const Value&, const std::string& message) {
            PelloryToastManager::Instance().ShowToastToPlayer(ToastType::MarchError, message);
        });
}

void ReinforcerInfoViewPopulator::Describe(Fields<ReinforcerInfoViewPopulator>& fields) {
    fields.Inherit<ViewWidgetPopulator>().Add("abilityDetail", &ReinforcerInfoViewPopulator::abilityDetailViewAddress);
}

const Registration reinforcerInfoViewPopulator([](TypeRegistry& types) { types.Add<ReinforcerInfoViewPopulator>(); });

} // namespace Pellory
