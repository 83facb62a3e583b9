#pragma once

#include "engine/assets/asset.h"
#include "game/heroes/ui/hero_progression_buttons.h"
#include "ui/views/view_layer_pair.h"

namespace Nuvo {
class ViewController;
}

namespace Pellory {

struct UserHero;

/// The data and actions of a hero's page, which is either a view of its own or a cell of the heroes' carousel. Both use
/// the same asset, `Heroes/RazezeDetailData`.
struct RazezeDetailData : Asset {
    /// The player's record of the hero, if the player owns the hero. Otherwise, a new record at the first level, with
    /// the shards collected so far.
    static Ref<UserHero> UserHeroToShow(int heroType);
    /// The player's record of the hero. Null if `HeroStoreUtils::GetHiredHeroes` doesn't contain the hero, or if the
    /// tables lack the hero's tier.
    static Ref<UserHero> HiredHeroOrNull(int heroType);

    /// Fills `data` with what the hero's page shows. Does nothing if the tables lack the hero type or its first tier.
    void Populate(const DictionaryRef& data, const UserHero& hero) const;

    /// Sets the data of the buttons that raise the hero's level, tier and rank.
    void UpdateProgressionButtons(const DictionaryRef& data, const UserHero& hero) const;

    void ViewPowerBreakdown(int heroType) const;
    void ViewHeal(int heroType) const;
    void ViewBio(int heroType) const;
    void ViewShardInfo() const;
    /// Opens a view that shows what each of the hero's tiers unlocks.
    void ViewTierInfo(int heroType) const;
    /// Returns the view parameters with which a button can open the same view as `ViewTierInfo`.
    ListRef TierInfoParams(const UserHero& hero) const;
    /// Opens the bubble that explains an ability. `params` is the list that the tapped icon passes to its callback; see
    /// `HeroWidgetDataFactory::ViewHeroAbilityPopup`.
    void ViewAbility(const ListRef& params, ViewController& parent) const;

    static void Describe(Fields<RazezeDetailData>& fields);

    ViewLayerPair roomyPowerBreakdownViewPair;
    ViewLayerPair healViewPair;
    ViewLayerPair bioViewPair;
    ViewLayerPair shardInfoViewPair;
    ViewLayerPair tierInfoViewPair;
    std::string abilityDetailView;
    /// Replaces a text such as "3 / 10" when the hero has reached the maximum.
    std::string maxString = "MAX";
    HeroProgressionNavigationHintDictionary heroProgressionNavigationHints;

private:
    void UpdateLevelProgress(const DictionaryRef& data, const UserHero& hero) const;
    void UpdateRankProgress(const DictionaryRef& data, const UserHero& hero) const;
};

} // namespace Pellory
