#include "game/heroes/ui/razeze_upgrade_rank_populator.h"

#include "game/common/toasts/pellory_toast_manager.h"
#include "game/common/ui/pellory_view_constants.h"
#include "game/common/ui/prerequisites/attribute_widget_data_factory.h"
#include "game/core/audio/audio_controller.h"
#include "game/heroes/model/hero_extension.h"
#include "game/heroes/model/hero_store.h"
#include "game/heroes/model/skill_extension.h"
#include "game/heroes/model/user_hero_extension.h"
#include "game/heroes/ui/hero_widget_data_factory.h"
#include "game/heroes/ui/razeze_detail_data.h"
#include "game/heroes/ui/ui_hero_service.h"
#include "runtime/fields.h"
#include "ui/views/view_controller.h"

namespace Pellory {
namespace {

using Self = RazezeUpgradeRankPopulator;
using Owned = UserHeroExtension;

ValueList BonusRows(const SkillLevel& level) {
    const Ref<SkillLevel> next = SkillLevelExtension::GetNextLevel(level);
    const ValueList rows;
    AttributeWidgetDataFactory::PopulateAttributesDiffWidgetData(
        rows, SkillLevelExtension::GetAttributes(level).value_or(AttributeValues()),
        next ? SkillLevelExtension::GetAttributes(*next).value_or(AttributeValues()) : AttributeValues(),
        next != nullptr, "attribute_diff_row", false);
    return rows;
}

} // namespace

void RazezeUpgradeRankPopulator::RuntimeInitialize() {
    RazezeUpgradeLevelBasePopulator::RuntimeInitialize();
    AddCallback("on_upgrade", &Self::RankUp);
    AddCallback("on_ability_detail", [this](const ValueList& params) {
        detail->ViewAbility(params, *GetComponentInParent<ViewController>());
    });
}

bool RazezeUpgradeRankPopulator::UpdateData(const UserHero& hero) {
    HeroWidgetDataFactory::PopulateHeroDetailData(widgetData, hero);
    const ValueList abilities;
    HeroWidgetDataFactory::PopulateHeroAbilityIconList(abilities, hero.heroType, hero.heroTier, hero.heroRank, false,
                                                       true);
    widgetData["abilities"] = abilities;
    widgetData["has_abilities"] = !abilities.IsEmpty();

    skillLevel = Owned::GetSkillLevelToUpgrade(hero);
    const Ref<Skill> talent = skillLevel ? SkillLevelExtension::GetSkill(*skillLevel) : nullptr;
    widgetData["is_max_level"] = !talent || SkillLevelExtension::IsAtMaxLevel(*skillLevel);
    if (talent) {
        PopulateTalent(hero, *talent);
        PopulateShards(hero);
    }
    return !talent || Owned::AtMaxRank(hero);
}

void RazezeUpgradeRankPopulator::PopulateTalent(const UserHero& hero, const Skill& talent) {
    const int requiredTier = SkillExtension::GetRequiredHeroTier(talent, heroType);
    const bool isLocked = hero.heroTier < requiredTier;
    const ValueDictionary ability = skillLevel->style.Clone();
    ability["is_locked"] = isLocked;
    ability["ability_level_number"] = skillLevel->level;
    ability["ability_name"] = talent.name;
    widgetData["ability"] = ability;
    widgetData["unlock_info_text"] = isLocked ? Value(Format(unlockInfoFormat, requiredTier)) : Value();
    widgetData["ability_level_current_number"] = skillLevel->level;
    widgetData["ability_level_next_number"] = skillLevel->level + 1;
    widgetData["ability_detail_text"] = talent.style.Get("detail").AsOr<std::string>();
    widgetData["bonus_list"] = isLocked ? ValueList() : BonusRows(*skillLevel);
}

void RazezeUpgradeRankPopulator::PopulateShards(const UserHero& hero) {
    const int held = Owned::GetShardsAtCurrentRank(hero);
    const int required = Owned::GetRequiredShardsAtCurrentRank(hero);
    widgetData["cost_shard_icon_address"] = HeroExtension::GetShardAddress(*Owned::GetHeroTechTree(hero));
    widgetData["cost_shard_progress_amount_text"] = Format("{0} / {1}", held, required);
    widgetData["cost_shard_progress_amount"] = required < 1 ? 1.0f : Owned::GetShardsProgress(hero);
    widgetData["is_enough"] = Owned::IsShardRequirementMetToRankUp(hero);
    widgetData["present_cost_view_params"] = ViewLayerPairExtension::ToViewParams(
        PelloryViewConstants::Instance().viewRewardDetailPopup, {RewardType::HERO_SHARD, heroType, true});
}

void RazezeUpgradeRankPopulator::RankUp() {
    const Ref<UserHero> hero = HeroStore::Instance().userHeroes.Get(heroType);
    if (!hero)
        return;
    const auto celebrate = [this, upgraded = skillLevel] {
        AudioController::Play("stinger.razeze.skill_up");
        const Ref<Skill> talent = upgraded ? SkillLevelExtension::GetSkill(*upgraded) : nullptr;
        if (talent)
            PelloryToastManager::Instance().ShowToastToPlayer(
                ToastType::HeroRankUp, Format(skillUpgradeSuccessMessageFormat, talent->name, upgraded->level + 1));
    };
    UIHeroService::RankHero(*hero, {this, celebrate});
}

void RazezeUpgradeRankPopulator::Describe(Fields<Self>& fields) {
    fields.Inherit<RazezeUpgradeLevelBasePopulator>()
        .Add("unlockInfo", &Self::unlockInfoFormat)
        .Add("successMessage", &Self::skillUpgradeSuccessMessageFormat);
}

} // namespace Pellory
