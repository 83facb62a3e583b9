/*
 * Fills the preview of a site that holds a rival, and opens the views for sending a march, for a
 * character's power and for the rewards. Setup derives the intent from the rival's row and
 * discards the characters of the previous site. A refill then writes the rival's definition first,
 * because that step builds the list from which the current character is taken. Switching
 * characters rewrites only the current character's entries. If the site has no row, a default
 * `WorldPve` fills the definition and the button can't be used.
 */
#include "engine/data/type_registry.h"
#include "foundation/localization/localization_utility.h"
#include "foundation/localization/localized_string.h"
#include "foundation/logging/logging.h"
#include "game/common/records/cost.h"
#include "game/common/records/reward_description.h"
#include "game/common/ui/rewards/reward_grid_populators.h"
#include "game/heroes/records/pve_hero.h"
#include "game/heroes/ui/razeze_power_breakdown_populator.h"
#include "game/heroes/ui/ui_hero_service.h"
#include "game/realm/model/realm_service.h"
#include "game/realm/records/site.h"
#include "game/realm/records/world_pve.h"
#include "game/realm/ui/march/site_preview_populator.h"
#include "game/realm/ui/march/site_widget_data.h"
#include "game/realm/ui/march/world_pve_utils.h"
#include "runtime/fields.h"
#include "ui/utility/looper.h"
#include "ui/views/view_manager.h"

#include <algorithm>

namespace Pellory {
namespace {

/// Shows a rival whom heroes can fight or work with: the characters at the site, their strength, and the rewards.
class PvePreviewPopulator final : public SitePreviewPopulator {
public:
    static void Describe(Fields<PvePreviewPopulator>& fields);

protected:
    void AddCallbacks() override;
    void RuntimeSetup(const ListRef& args) override;
    void Refill() override;

private:
    void PopulateDefinition(const WorldPve& pve);
    void PopulateCurrentHero();
    void PopulateMarches();
    void PopulateCostButton(const Ref<WorldPve>& pve);

    void MoveNextHero();
    void MovePrevHero();
    void OnPveActionClicked();
    void OnPowerBreakdownClicked(const ListRef& args);
    void OnRewardDetail();

    ViewLayerPair heroPowerBreakdown;
    ViewLayerPair collabRewardDetailView;
    // The two button texts are fallbacks for rivals whose row has no action name of its own.
    LocalizedString adversarialButtonText;
    LocalizedString collaborativeButtonText;

    // Chosen in `RuntimeSetup` and handed to the march selection by `OnPveActionClicked`.
    Intent intent = Intent::SOLO_PVE;
    // Empty from setup until the first refill, so its users check it first. It outlives a refill,
    // which keeps the player's place among the characters.
    std::optional<Looper<Ref<WorldPveHero>>> browsableHeroes;
};

enum class ActionType { Collaborative, Adversarial, Titan };

using Heroes = Dictionary<int, Ref<WorldPveHero>>;

/// Returns the rival's characters who are at the site. Ignores characters that `pve`, the rival's row in the tables,
/// doesn't contain.
Heroes HeroesAt(const Site& site, const WorldPve& pve) {
    // A component's id serves as the key into `pveHeroes` and as the key of the result, so two
    // components with the same id yield one entry.
    Heroes heroes;
    for (const Ref<RealmComponent>& component : site.components) {
        const Ref<WorldPveHero> hero =
            component->componentType == RealmComponentType::HERO ? pve.pveHeroes.Get(component->componentId) : nullptr;
        if (hero)
            heroes.Set(component->componentId, hero);
    }
    return heroes;
}

std::vector<Ref<RewardDescription>> RewardsOf(const WorldPve& pve) {
    if (pve.conflictType == ConflictType::ADVERSARIAL)
        return pve.rewardDescriptions;
    // A collaboration has several tiers of rewards. Shows those of the highest one.
    const std::vector<int> tiers = pve.pveRewardTiers.Keys();
    // The order of the keys doesn't matter: tiers 2, 5 and 3 give the rewards of tier 5. Without
    // tiers the iterator equals `end()` and must not be dereferenced, so the result is an empty
    // list.
    const auto highestTier = std::ranges::max_element(tiers);
    return highestTier == tiers.end() ? std::vector<Ref<RewardDescription>>()
                                      : pve.pveRewardTiers.At(*highestTier)->rewardDescriptions;
}

} // namespace

void PvePreviewPopulator::AddCallbacks() {
    using Self = PvePreviewPopulator;
    AddCallback("on_next_hero", &Self::MoveNextHero);
    AddCallback("on_prev_hero", &Self::MovePrevHero);
    AddCallback("on_cost_button_clicked", &Self::OnPveActionClicked);
    AddCallback("on_reward_detail", &Self::OnRewardDetail);
    AddCallback("on_power_breakdown", &Self::OnPowerBreakdownClicked);
}

void PvePreviewPopulator::RuntimeSetup(const ListRef& args) {
    SitePreviewPopulator::RuntimeSetup(args);
    // The base class has to process the arguments first, because `targetSite` is read here.
    // Without a site or a row, the intent is `SOLO_PVE`.
    const Ref<WorldPve> pve = targetSite ? targetSite->Pve() : nullptr;
    intent = pve && WorldPveExtension::IsRallyTarget(*pve) ? Intent::RALLY_PVE : Intent::SOLO_PVE;
    // `PopulateDefinition` only compares the number of characters. Without this reset, a new site
    // with two characters would go on showing the two of the previous site.
    browsableHeroes.reset();
}

void PvePreviewPopulator::Refill() {
    const Ref<WorldPve> pve = targetSite->Pve();
    SiteWidgetData::PopulatePlace(widgetData, *targetSite);
    widgetData["navigation_link_params"] = SiteExtension::GetNavigationLinkParams(*targetSite);
    widgetData["has_spawner_name"] = !targetSite->SpawnerUsername().empty();
    widgetData["spawner_name"] = targetSite->SpawnerUsername();
    // This function takes a reference, so a missing row is replaced by a default one.
    // `PopulateCostButton` gets the pointer instead, because it has to tell the two cases apart.
    PopulateDefinition(pve ? *pve : WorldPve());
    PopulateCurrentHero(); // Shows one of the rival's characters. The player can switch between them.
    PopulateMarches();
    PopulateCostButton(pve);
}

void PvePreviewPopulator::PopulateDefinition(const WorldPve& pve) {
    const bool isCollaborative = pve.conflictType == ConflictType::COLLABORATIVE;
    widgetData["pve_name_text"] = targetSite->DisplayName();
    widgetData["pve_level_number"] = pve.level;
    widgetData["pve_banner_address"] = pve.displayedPreviewBannerAsset;
    widgetData["type_list"] = SiteWidgetData::TagList(pve.pveTags);
    widgetData["is_collab_action"] = isCollaborative;
    // Being a titan takes precedence: a collaborative titan gets `Titan` here, although
    // "is_collab_action" is still true for it.
    widgetData["action_type"] = WorldPveExtension::IsTitan(pve) ? ActionType::Titan
                                : isCollaborative               ? ActionType::Collaborative
                                                                : ActionType::Adversarial;
    widgetData["reward_grid"] = RewardDescriptionGridChildPopulator::PopulateWidgetData(RewardsOf(pve));
    // If one of three characters leaves, the count drops to 2 and a new looper replaces the old
    // one. Keeping the looper doesn't freeze the health bar, since `PopulateCurrentHero` reads the
    // present health from the site.
    const Heroes heroes = HeroesAt(*targetSite, pve);
    // Keeps showing the same hero unless the number of heroes has changed.
    if (!browsableHeroes || browsableHeroes->GetCount() != heroes.Count())
        browsableHeroes.emplace(heroes);
}

// Without characters only the two flags are written. The other entries may still describe an
// earlier character, so the widget has to rely on "has_hero".
void PvePreviewPopulator::PopulateCurrentHero() {
    const bool hasHeroes = browsableHeroes && browsableHeroes->GetCount() > 0;
    widgetData["has_hero"] = hasHeroes;
    widgetData["has_several_heroes"] = hasHeroes && browsableHeroes->GetCount() > 1;
    if (!hasHeroes)
        return;
    // `hero` is the character's entry in the rival's definition, `heroRow` has their name and picture, and `heroAtSite`
    // has their present health.
    const Ref<WorldPveHero> hero = browsableHeroes->GetCurrent();
    const Ref<PveHero> heroRow = WorldPveHeroExtension::GetHero(*hero);
    const WorldPveHeroData heroAtSite = SiteExtension::GetPveHeroData(*targetSite).Get(hero->heroType);
    const float health = heroAtSite.currentHealth;
    widgetData["power_text"] = LocalizationUtility::FormatDecimal(WorldPveHeroExtension::GetTotalInfluenceStat(*hero));
    // `OnPowerBreakdownClicked` expects this list, with the character as its first element.
    widgetData["power_breakdown_params"] = ListRef{hero};
    widgetData["npc_image_address"] = heroRow ? PveHeroExtension::GetDisplayedAsset(*heroRow) : std::nullopt;
    widgetData["npc_name_text"] = heroRow ? heroRow->name : "";
    // The maximum comes from the rival's definition and the present health from the site: 450 of
    // 600 gives 0.75. A maximum of 0 gives an empty bar.
    widgetData["pve_health_progress"] = hero->maxHealth > 0 ? health / static_cast<float>(hero->maxHealth) : 0.0F;
    widgetData["pve_health_number"] = health;
}

void PvePreviewPopulator::PopulateMarches() {
    // The player's own marches don't count, so the flag stays false if they are the only ones on
    // their way, or if there are none.
    widgetData["is_other_marching"] = std::ranges::any_of(RealmService::GetMarchesToSite(targetSite->Key()),
                                                          [](const Ref<March>& march) { return !march->OwnedByMe(); });
}

// The text is the action name from the row or, if that is empty, the fallback for the conflict
// type. Without a row the button shows the collaborative fallback, has no cost and isn't
// actionable.
void PvePreviewPopulator::PopulateCostButton(const Ref<WorldPve>& pve) {
    const std::string textFromTables = pve ? WorldPveExtension::GetActionName(*pve) : "";
    const bool isAdversarial = pve && pve->conflictType == ConflictType::ADVERSARIAL;
    const LocalizedString defaultText = isAdversarial ? adversarialButtonText : collaborativeButtonText;
    const LocalizedString text = textFromTables.empty() ? defaultText : LocalizedString(textFromTables);
    SiteWidgetData::PopulateCostButton(widgetData, Node(),
                                       {.cost = pve ? WorldPveExtension::GetEnergyCost(*pve) : nullptr,
                                        .buttonText = text,
                                        .actionable = pve && WorldPveExtension::IsLevelUnlocked(*pve)});
    // `Refill` relies on this call at its end, because the other populating functions of this
    // class don't mark the data as dirty. The functions that switch characters do it themselves.
    SetDirty();
}

void PvePreviewPopulator::MoveNextHero() {
    if (!browsableHeroes)
        return;
    browsableHeroes->MoveNext();
    PopulateCurrentHero();
    SetDirty();
}

void PvePreviewPopulator::MovePrevHero() {
    if (!browsableHeroes)
        return;
    browsableHeroes->MovePrevious();
    PopulateCurrentHero();
    SetDirty();
}

// A locked level leads to the research view, even if the player has no hero to send, because that
// check comes first. Designer data skips both checks. Without a row, the march selection gets no
// conflict type.
void PvePreviewPopulator::OnPveActionClicked() {
    const Ref<WorldPve> pve = targetSite ? targetSite->Pve() : nullptr;
    if (!useDesignerData) {
        if (pve && !WorldPveExtension::IsLevelUnlocked(*pve))
            return WorldPveUtils::OpenResearchViewForPveContext(*pve);
        if (!UIHeroService::ValidateSendableHeroesAvailable()) // Shows a toast if no hero has a room.
            return;
    }
    PresentMarchSelection(pve ? std::optional(pve->conflictType) : std::nullopt, intent);
}

// Does nothing if the first argument isn't a character or is null.
void PvePreviewPopulator::OnPowerBreakdownClicked(const ListRef& args) {
    if (const auto hero = args.Get(0).TryAs<Ref<WorldPveHero>>(); hero && *hero)
        ViewManager::Instance().PresentView(
            heroPowerBreakdown,
            RazezePowerBreakdownPopulator::BuildArgs((*hero)->heroType, /*owned=*/false, /*isPveHero=*/true));
}

void PvePreviewPopulator::OnRewardDetail() {
    if (useDesignerData) {
        ViewManager::Instance().PresentView(collabRewardDetailView);
        return;
    }
    // The view lists the reward tiers, which only collaborations have.
    const Ref<WorldPve> pve = targetSite->Pve();
    // A missing row counts as adversarial, so it ends in the error below and the view never
    // receives a null rival.
    const ConflictType conflictType = pve ? pve->conflictType : ConflictType::ADVERSARIAL;
    if (conflictType == ConflictType::COLLABORATIVE)
        ViewManager::Instance().PresentView(collabRewardDetailView, {pve});
    else
        Logging::LogError("Reward detail unsupported for conflict type: {0}", conflictType);
}

void PvePreviewPopulator::Describe(Fields<PvePreviewPopulator>& fields) {
    using Self = PvePreviewPopulator;
    // Inherits the fields of `SitePreviewPopulator`, so only those that this class adds are
    // listed.
    fields.Inherit<SitePreviewPopulator>()
        .Add("powerBreakdown", &Self::heroPowerBreakdown)
        .Add("rewardDetail", &Self::collabRewardDetailView)
        .Add("adversarialButtonText", &Self::adversarialButtonText)
        .Add("collaborativeButtonText", &Self::collaborativeButtonText);
}

// The class is in an unnamed namespace, so other files can't name it and have to obtain it through
// the `TypeRegistry`.
const Registration pvePreviewPopulator([](TypeRegistry& types) { types.Add<PvePreviewPopulator>(); });

} // namespace Pellory
