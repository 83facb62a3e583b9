#pragma once

#include "engine/assets/asset.h"
#include "game/heroes/ui/hero_progression_buttons.h"
#include "ui/views/view_layer_pair.h"

namespace Nuvo {
class ViewController;
}

namespace Pellory {

struct UserHero;

/// What a hero's detail shows, and what its buttons open: alone in a view, or in a cell of the carousel. Both share the
/// settings in `Heroes/RazezeDetailData`.
struct RazezeDetailData : Asset {
    /// The player's record, or for a hero who is not hired one that shows them new, with the shards gathered so far.
    static Ref<UserHero> RecordToShow(int heroType);
    /// The record of a hired hero whose tier the catalogue has, or null.
    static Ref<UserHero> RecordToImprove(int heroType);

    /// Nothing for a type that the catalogue lacks.
    void Populate(const ValueDictionary& data, const UserHero& hero) const;

    /// The buttons that raise the hero's level, tier and rank.
    void UpdateProgressionButtons(const ValueDictionary& data, const UserHero& hero) const;

    void ViewPowerBreakdown(int heroType) const;
    void ViewHeal(int heroType) const;
    void ViewBio(int heroType) const;
    void ViewShardInfo() const;
    /// What each of the hero's tiers unlocks.
    void ViewTierInfo(int heroType) const;
    /// What opens that view.
    ValueList TierInfoParams(const UserHero& hero) const;
    /// Takes what a tapped ability icon sends.
    void ViewAbility(const ValueList& params, ViewController& parent) const;

    static void Describe(Fields<RazezeDetailData>& fields);

    ViewLayerPair roomyPowerBreakdownViewPair;
    ViewLayerPair healViewPair;
    ViewLayerPair bioViewPair;
    ViewLayerPair shardInfoViewPair;
    ViewLayerPair tierInfoViewPair;
    std::string abilityDetailView;
    /// In place of a fraction, once a progression is complete.
    std::string maxString = "MAX";
    HeroProgressionNavigationHintDictionary heroProgressionNavigationHints;

private:
    void UpdateLevelProgress(const ValueDictionary& data, const UserHero& hero) const;
    void UpdateRankProgress(const ValueDictionary& data, const UserHero& hero) const;
};

} // namespace Pellory
