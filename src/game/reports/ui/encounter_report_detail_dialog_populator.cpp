/*
 * Fills the view for the report on one encounter and opens the round breakdown from it.
 * `RuntimeSetup` stores the report, and `StartRuntimePopulating` derives a summary from it and
 * writes title, result, loot and both sides into `widgetData`. The last step, `FetchInterior`,
 * looks up the building through a callback and only then calls `SetDirty`. The breakdown needs the
 * same building, so a click either uses the stored `interiorId` or fetches it first. An
 * interrupted encounter takes its own path for heading, caption and image.
 */
#include "engine/data/type_registry.h"
#include "foundation/localization/localized_string.h"
#include "game/common/ui/rewards/reward_detail_widget_data_factory.h"
#include "game/common/ui/widgets/avatar_widget_populator.h"
#include "game/core/stores/user_store.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/heroes/ui/hero_widget_data_factory.h"
#include "game/realm/model/realm_scene.h"
#include "game/realm/model/realm_utility.h"
#include "game/realm/records/interior.h"
#include "game/realm/scene/map/map_root.h"
#include "game/reports/model/encounter_api.h"
#include "game/reports/model/encounter_hero_extensions.h"
#include "game/reports/ui/encounter_report_ui_utility.h"
#include "game/reports/ui/interrupted_encounter_display_settings.h"
#include "game/reports/ui/report_detail_populator.h"
#include "runtime/fields.h"
#include "ui/views/view_layer_pair.h"
#include "ui/views/view_manager.h"

#include <algorithm>

namespace Pellory {
namespace {

/// Shows the report on one encounter: the result, the participants, and what the player has gained or lost. Another
/// view shows the rounds.
class EncounterReportDetailDialogPopulator final : public ReportDetailPopulator {
public:
    static void Describe(Fields<EncounterReportDetailDialogPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void AddCallbacks() override;
    void RuntimeSetup(const ListRef& args) override;
    void StartRuntimePopulating() override;

private:
    using Side = EncounterParticipantSide;
    using Loots = std::vector<Ref<EncounterLoot>>;
    using HeroDisplays = EncounterReportUIUtility::HeroDisplays;

    RealmCoordinate Place() const override;

    void MarkEncounterReportViewed();
    void PopulateTitle();
    void PopulateConflictResult(const EncounterReportSummary& summary);
    void PopulateResultHeading();
    void PopulateResultCaption();
    void PopulateDetail();
    void PopulateNormalRewardInfo(const Loots& loots);
    void PopulateStolenRewardInfo(const Loots& loots);
    void PopulateDestroyedRewardInfo(const Loots& loots);
    // `isListed` is a plain function pointer, so a lambda passed here must not capture anything.
    void PopulateRewardList(const char* listKey, const char* enableKey, const Loots& loots,
                            bool (*isListed)(const Ref<EncounterLoot>&));
    void PopulateSides(const EncounterReportSummary& summary);
    DictionaryRef PopulateEncounterHeroSummary(Side side, const HeroDisplays& heroDisplays,
                                               const SideDisplayData& sideDisplay,
                                               const EncounterReportSummary& summary) const;

    // This and the next two functions describe an encounter that did not take place. If `interruptDisplaySettings` has
    // no entry for the report's result, there is no image, and the texts are general.
    Value GetEncounterInterruptResultImage() const;
    LocalizedString GetEncounterInterruptResultHeading() const;
    std::string GetEncounterInterruptResultCaption(const std::string& attackerName,
                                                   const std::string& defenderName) const;
    std::string GetFoughtCaption(const std::string& attackerName, const std::string& defenderName) const;
    std::string GetDestinationImage() const;
    bool HasMainHero(Side side) const;

    void FetchInterior(const Callback<>& onFetched);
    void OnViewBreakdownClicked();
    void DisplayViewBreakDown();
    void ToggleTipStolen();
    void ToggleTipDestroyed();

    // `Describe` fills this and the next four fields from data. The three addresses are the
    // pictures that `GetDestinationImage` chooses from if a rival has no picture of its own or the
    // defender is a player.
    std::string playerArtAddress;
    std::string otherPlayerArtAddress;
    std::string pveArtAddress;
    ViewLayerPair detailsBreakdownDialog;
    Ref<InterruptedEncounterDisplaySettings> interruptDisplaySettings;

    /// The report itself from `RealmActivityReportStore`, and not a copy. So all screens see when `viewed` changes.
    Ref<EncounterReport> report;
    // `AddCallbacks` writes this and the next flag into `widgetData` at first, and the two toggle
    // functions change them later.
    bool isStolenGoodsHelpShown = false;
    bool isDestroyedGoodsHelpShown = false;
    /// The interior id of the building in which the encounter took place, or `MapRoot::noBuilding`. Null until the
    /// map's files have been read.
    std::optional<int> interiorId;
};

using Facts = EncounterModelExtensions;
using ReportUI = EncounterReportUIUtility;

// In the next six texts, {0} is the attacker's name, {1} the defender's name, and {2} the outcome.
constexpr const char* ADVERSARIAL_ATTACKER_ENCOUNTER_CAPTION = "You caused drama with {1} and {2}!";
constexpr const char* ADVERSARIAL_DEFENDER_ENCOUNTER_CAPTION = "You defended against drama with {0} and {2}!";
constexpr const char* RALLY_INITIATOR_ENCOUNTER_CAPTION = "You caused crew drama with {1} and {2}!";
constexpr const char* RALLY_JOINER_ENCOUNTER_CAPTION = "You joined {0}'s crew drama against {1} and {2}!";
// {1} is left out here, because the defender is the player.
constexpr const char* DEFENDER_AGAINST_RALLY_ENCOUNTER_CAPTION = "You defended against {0}'s crew drama and {2}!";
constexpr const char* DEFENDER_JOINER_AGAINST_RALLY_ENCOUNTER_CAPTION =
    "You defended {1} against {0}'s crew drama and {2}!";

constexpr const char* ENCOUNTER_OUTCOME_WIN = "won";
constexpr const char* ENCOUNTER_OUTCOME_LOSS = "lost";
constexpr const char* DEFENDER_HAS_NO_DEFENDING_RAZEZES = "had no one defending";
// Replaces the player's own name in captions if the player is the main attacker or the main
// defender.
constexpr const char* YOU = "you";
constexpr const char* THEY = "they";
// The three nouns and the three verbs below fill {2} and {3} of the text for an interrupted
// encounter.
constexpr const char* COLLAB_NOUN = "collab";
constexpr const char* DRAMA_NOUN = "drama";
constexpr const char* GROUP_DRAMA_NOUN = "crew drama";
constexpr const char* COLLAB_VERB = "collaborate";
constexpr const char* DRAMA_VERB = "cause drama";
constexpr const char* GROUP_DRAMA_VERB = "cause crew drama";

// In this and the next array, the first text is for a defeat, and the second for a victory.
constexpr const char* encounterAdversarialResultTitle[] = {"You Lost!", "You Won!"};
constexpr const char* encounterCollaborativeResultTitle[] = {"Fail!", "Success!"};
constexpr const char* DEFAULT_INTERRUPTED_HEADING = "Interrupted!";

// False for a report without a conflict type. This is not the opposite of `Facts::IsAdversarial`,
// as such a report fails both tests.
bool IsCollaborative(const EncounterReport& report) {
    return report.conflictType == ConflictType::COLLABORATIVE;
}

/// Returns the caption that fits the player's part in the fight, such as joining somebody's rally.
const char* CaptionFormat(const EncounterReport& report, bool playerAttacked) {
    // Without a rally the side alone decides. In a rally, the main participant of a side and those
    // who have joined them get different texts.
    if (!report.isRally)
        return playerAttacked ? ADVERSARIAL_ATTACKER_ENCOUNTER_CAPTION : ADVERSARIAL_DEFENDER_ENCOUNTER_CAPTION;
    if (playerAttacked)
        return Facts::AmIMainAttacker(report) ? RALLY_INITIATOR_ENCOUNTER_CAPTION : RALLY_JOINER_ENCOUNTER_CAPTION;
    // Someone who helps B against A's rally must read whom they have defended, so a joiner's text
    // also names the defender: "You defended B against A's crew drama and won!"
    return Facts::AmIMainDefender(report) ? DEFENDER_AGAINST_RALLY_ENCOUNTER_CAPTION
                                          : DEFENDER_JOINER_AGAINST_RALLY_ENCOUNTER_CAPTION;
}

// Returns the text for {2} in the captions above.
std::string OutcomeText(const EncounterReport& report, bool playerAttacked) {
    // Whether anybody defended is tested first. If nobody did, the caption says so instead of
    // naming a victory or a defeat.
    if (Facts::IsThereADefensiveHero(report))
        return LocalizedString(Facts::IsPlayerVictorious(report) ? ENCOUNTER_OUTCOME_WIN : ENCOUNTER_OUTCOME_LOSS);
    const std::string nobody = LocalizedString(DEFENDER_HAS_NO_DEFENDING_RAZEZES);
    // The captions start with "You", so an attacker needs "they" to shift the subject: "You caused
    // drama with B and they had no one defending!" For a defender, "You" is already right: "and
    // had no one defending!"
    return playerAttacked ? Format("{0} {1}", LocalizedString(THEY), nobody) : nobody;
}

// Adds up the heroes of all participants on one side. `heroDisplays` must already include all
// turns, because later changes to it don't reach the returned totals.
SideDisplayData GetSideDisplayData(const Facts::Participants& participants,
                                   const ReportUI::HeroDisplays& heroDisplays) {
    SideDisplayData sideTotals;
    for (const auto& [key, participant] : participants) {
        for (const auto& [id, hero] : participant->encounterHeroes)
            sideTotals.AddHeroData(heroDisplays.Get(id));
    }
    return sideTotals;
}

// Builds one entry for each hero of a side. `sideDisplay` must be complete before this call, as
// each entry gets it along with the hero's own numbers.
ListRef GetHeroDataList(const Facts::Participants& participants, const ReportUI::HeroDisplays& heroDisplays,
                        const SideDisplayData& sideDisplay, bool isYourSide) {
    // `const` applies to the reference, and not to the list behind it, so entries can still be
    // added.
    const ListRef list;
    for (const auto& [key, participant] : participants) {
        for (const auto& [id, hero] : participant->encounterHeroes)
            list.Add(ReportUI::GetDataForHero(*participant, hero, heroDisplays.Get(id), isYourSide, sideDisplay));
    }
    return list;
}

} // namespace

void EncounterReportDetailDialogPopulator::RuntimeInitialize() {
    ReportDetailPopulator::RuntimeInitialize();
    // Gives the view an empty list to start with. The functions here don't add rounds to it.
    widgetData["turns"] = ListRef();
}

void EncounterReportDetailDialogPopulator::AddCallbacks() {
    using Self = EncounterReportDetailDialogPopulator;
    // Both flags are written here, so the view has a value for them before the first click.
    widgetData["is_stolen_tip_shown"] = isStolenGoodsHelpShown;
    widgetData["is_destroyed_tip_shown"] = isDestroyedGoodsHelpShown;
    AddCallback("on_view_breakdown_clicked", &Self::OnViewBreakdownClicked);
    AddCallback("toggle_tip_stolen", &Self::ToggleTipStolen);
    AddCallback("toggle_tip_destroyed", &Self::ToggleTipDestroyed);
}

void EncounterReportDetailDialogPopulator::RuntimeSetup(const ListRef& args) {
    ReadArguments(args, report);
    // The stored building belongs to the previous report. Without this reset, a click on the
    // breakdown could pass that building along with the new report.
    interiorId.reset();
}

RealmCoordinate EncounterReportDetailDialogPopulator::Place() const {
    return {report->x, report->y};
}

void EncounterReportDetailDialogPopulator::StartRuntimePopulating() {
    // Computed once and passed on, so that the result and the two sides show the same totals.
    const EncounterReportSummary summary = Facts::GetEncounterReportSummary(*report);
    MarkEncounterReportViewed();
    PopulateTitle();
    PopulateConflictResult(summary);
    PopulateResultHeading();
    PopulateResultCaption();
    PopulateDetail();
    // Holds the loot of this user. The next three calls sort it into gains, stolen goods and
    // destroyed goods.
    const Loots loots = Facts::GetUserEncounterLoots(*report, UserStore::Instance().UserId());
    PopulateNormalRewardInfo(loots);
    PopulateStolenRewardInfo(loots);
    PopulateDestroyedRewardInfo(loots);
    PopulateSides(summary);
    FetchInterior(/*onFetched=*/{}); // Adds the picture of the building, if there is one, and then updates the view.
}

void EncounterReportDetailDialogPopulator::MarkEncounterReportViewed() {
    // The store shares this object, so a report that has been opened once sends no request when it
    // is opened again.
    if (report->viewed)
        return;
    // No callbacks are passed, and `viewed` is set without waiting for the answer. The view goes
    // on in the same way whether or not the request succeeds.
    EncounterAPI::MarkUserEncountersAsViewed({report->instanceId}, /*success=*/{}, /*failure=*/{}, /*retry=*/true);
    report->viewed = true;
}

void EncounterReportDetailDialogPopulator::PopulateTitle() {
    const bool isCollaborative = IsCollaborative(*report);
    widgetData["PageTitle"] = LocalizedString(isCollaborative ? "Collab Deets" : "Drama Recap");
    widgetData["is_rally_action"] = report->isRally;
    widgetData["is_rally_attacker"] = report->isRally && Facts::AmIAttacking(*report);
    // One of "is_rally_action", "is_solo_drama" and "is_solo_collab" is true for any report. A
    // rally sets just the first, even if it is a collab, and a solo report without a conflict type
    // counts as drama.
    widgetData["is_solo_drama"] = !report->isRally && !isCollaborative;
    widgetData["is_solo_collab"] = !report->isRally && isCollaborative;
    widgetData["encounter_round_count"] = report->encounterTurns.size();
    widgetData["is_interrupted"] = Facts::IsInterrupted(*report);
    widgetData["is_player_victorious"] = Facts::IsPlayerVictorious(*report);
}

void EncounterReportDetailDialogPopulator::PopulateConflictResult(const EncounterReportSummary& summary) {
    // A report without a conflict type is neither adversarial nor collaborative. It counts as a collab for
    // "enable_collaborative_action", but as a fight for the meters.
    const bool isInterrupted = Facts::IsInterrupted(*report);
    const bool isAdversarial = Facts::IsAdversarial(*report);
    const bool isCollaborative = IsCollaborative(*report);
    const bool hasTurns = !report->encounterTurns.empty();
    // Just one of this and the next two flags is true: an interrupted encounter gets the generic
    // header, and otherwise the conflict type decides.
    widgetData["enable_adversarial_action"] = !isInterrupted && isAdversarial;
    widgetData["enable_collaborative_action"] = !isInterrupted && !isAdversarial;
    widgetData["enable_generic_header"] = isInterrupted;
    // Both meters also need at least one turn. A fight that ended without any, for example because
    // nobody defended, shows neither.
    widgetData["enable_challenge_meter"] = !isInterrupted && isCollaborative && hasTurns;
    widgetData["enable_adversarial_meter"] = !isInterrupted && !isCollaborative && hasTurns;
    widgetData["total_score"] = summary.TotalStatContribution();
    const bool hasAnyHero = HasMainHero(Side::Attacking) || HasMainHero(Side::Defending);
    // The picture of the interruption is for a report that has no main hero to show on either
    // side. "result_img" is still written below if there is one.
    widgetData["has_result_img"] = isInterrupted && !hasAnyHero;
    if (isInterrupted) {
        widgetData["result_img"] = GetEncounterInterruptResultImage();
    } else if (isCollaborative) {
        // In a collab, `defenderGroupId` is the rival's id in the tables, and not the id of a crew.
        ReportUI::PopulateCollaborativeMeter(widgetData, Facts::GetHighestTierAwarded(*report),
                                             summary.TotalStatContribution(), report->defenderGroupId);
    } else {
        // The ratio is seen from the player's side, whether they attacked or defended.
        // "enable_attacker_you" tells the view which of the two it was.
        const auto [yours, theirs] = Facts::GetYoursAndTheirsSides(*report);
        widgetData["adversarial_win_meter"] = ReportUI::GetAdversarialWinRatio(
            summary.totalStatContributionBySide.At(yours), summary.totalStatContributionBySide.At(theirs));
        widgetData["enable_attacker_you"] = yours == Side::Attacking;
    }
}

void EncounterReportDetailDialogPopulator::PopulateResultHeading() {
    // Also serves as an index into the title arrays: false picks entry 0, such as "You Lost!", and
    // true picks entry 1, such as "You Won!".
    const bool playerWon = Facts::IsPlayerVictorious(*report);
    if (Facts::IsInterrupted(*report))
        widgetData["result_txt"] = GetEncounterInterruptResultHeading();
    else if (Facts::IsAdversarial(*report))
        widgetData["result_txt"] = LocalizedString(encounterAdversarialResultTitle[playerWon]);
    else
        widgetData["result_txt"] = LocalizedString(encounterCollaborativeResultTitle[playerWon]);
}

void EncounterReportDetailDialogPopulator::PopulateResultCaption() {
    const LocalizedString you(YOU);
    // Only the main participant becomes "you". Someone who has joined a rally still reads the name
    // of its attacker, which the captions for joiners rely on.
    const std::string attacker = Facts::AmIMainAttacker(*report) ? you.ToString() : report->attackerName;
    const std::string defender = Facts::AmIMainDefender(*report) ? you.ToString() : report->defenderName;
    // The interruption has to be tested first, because the other two captions describe an
    // encounter that took place.
    if (Facts::IsInterrupted(*report))
        widgetData["result_cap_txt"] = GetEncounterInterruptResultCaption(attacker, defender);
    else if (Facts::IsPveEncounter(*report))
        widgetData["result_cap_txt"] = ReportUI::GetEncounterResultSummaryCaption(*report);
    else
        widgetData["result_cap_txt"] = GetFoughtCaption(attacker, defender);
}

Value EncounterReportDetailDialogPopulator::GetEncounterInterruptResultImage() const {
    const auto* display = interruptDisplaySettings->interruptDisplay.Find(report->result);
    return display ? Value(display->icon) : Value();
}

LocalizedString EncounterReportDetailDialogPopulator::GetEncounterInterruptResultHeading() const {
    const auto* display = interruptDisplaySettings->interruptDisplay.Find(report->result);
    // Both branches are plain texts, and the return turns the chosen one into a `LocalizedString`.
    // So the heading in the settings is localized in the same way as the default.
    return display ? display->resultHeading.c_str() : DEFAULT_INTERRUPTED_HEADING;
}

std::string
EncounterReportDetailDialogPopulator::GetEncounterInterruptResultCaption(const std::string& attackerName,
                                                                         const std::string& defenderName) const {
    const auto* display = interruptDisplaySettings->interruptDisplay.Find(report->result);
    // Without an entry there is no text to fill in, so the general sentence is used and the names
    // are left out.
    if (!display)
        return LocalizedString("Encounter did not go through!");
    const bool isCollaborative = IsCollaborative(*report);
    // A collab is tested before a rally, so a collab that is also a rally still reads "collab".
    // The verb below follows the same order and must agree with the noun.
    const LocalizedString noun(isCollaborative ? COLLAB_NOUN : report->isRally ? GROUP_DRAMA_NOUN : DRAMA_NOUN);
    const LocalizedString verb(isCollaborative ? COLLAB_VERB : report->isRally ? GROUP_DRAMA_VERB : DRAMA_VERB);
    // Here {0} is the defender and {1} the attacker, the reverse of the captions for a fight. {2}
    // is the noun and {3} the verb. If the player attacks B alone, the text "{1} tried to {3} with
    // {0}" would become "you tried to cause drama with B".
    return Format(LocalizedString(display->resultText), defenderName, attackerName, noun, verb);
}

std::string EncounterReportDetailDialogPopulator::GetFoughtCaption(const std::string& attackerName,
                                                                   const std::string& defenderName) const {
    // Determined once for both the caption and the outcome, because the outcome must fit the
    // subject of the caption's sentence.
    const bool playerAttacked = Facts::AmIAttacking(*report);
    // For a player who has attacked B alone and won, the first caption is chosen, {1} becomes "B"
    // and {2} becomes "won": "You caused drama with B and won!"
    return Format(LocalizedString(CaptionFormat(*report, playerAttacked)), attackerName, defenderName,
                  OutcomeText(*report, playerAttacked));
}

void EncounterReportDetailDialogPopulator::PopulateDetail() {
    const bool playerAttacked = Facts::AmIAttacking(*report);
    // Unlike the caption, this shows the names from the report and doesn't replace one with "you".
    // A joiner sees the name that the report gives for their side.
    widgetData["your_name_txt"] = playerAttacked ? report->attackerName : report->defenderName;
    widgetData["their_name_txt"] = playerAttacked ? report->defenderName : report->attackerName;
    widgetData["location"] = RealmUtility::FormatCoordinate(report->x, report->y);
    widgetData["time"] = ReportUI::FormatTime(report->endTime);
    widgetData["destination_building_img"] = GetDestinationImage();
}

std::string EncounterReportDetailDialogPopulator::GetDestinationImage() const {
    // If the defender is a rival, `defenderGroupId` is the rival's id in the tables.
    const Ref<WorldPve> pve = Facts::IsPveEncounter(*report) && report->defenderGroupId
                                  ? TechTreeStore::Tables().pves[*report->defenderGroupId]
                                  : nullptr;
    // A rival without a picture of its own gets the general one for rivals. If `pve` is null, the
    // choice falls through to the pictures for players.
    if (pve)
        return pve->displayedAsset.empty() ? pveArtAddress : pve->displayedAsset;
    // The player's own picture is for the main defender. Somebody who helped to defend sees the
    // picture for another player.
    return Facts::AmIMainDefender(*report) ? playerArtAddress : otherPlayerArtAddress;
}

void EncounterReportDetailDialogPopulator::PopulateNormalRewardInfo(const Loots& loots) {
    // The sign of the amount separates gains from losses. Of the amounts 50, -20 and 0, this list
    // takes the 50, one of the next two takes the -20, and the 0 appears nowhere.
    PopulateRewardList("reward_list", "enable_rewards", loots, [](const auto& loot) { return loot->amount > 0; });
}

void EncounterReportDetailDialogPopulator::PopulateStolenRewardInfo(const Loots& loots) {
    // A loss counts as stolen unless its type is `UNLOOTABLE_RESOURCES`. The destroyed list tests
    // for the opposite, so each loss appears in just one of the two. Change both tests together.
    PopulateRewardList("stolen_reward_list", "enable_stolen_rewards", loots, [](const auto& loot) {
        return loot->amount < 0 && loot->rewardType != RewardType::UNLOOTABLE_RESOURCES;
    });
}

void EncounterReportDetailDialogPopulator::PopulateDestroyedRewardInfo(const Loots& loots) {
    PopulateRewardList("destroyed_reward_list", "enable_destroyed_rewards", loots, [](const auto& loot) {
        return loot->amount < 0 && loot->rewardType == RewardType::UNLOOTABLE_RESOURCES;
    });
}

void EncounterReportDetailDialogPopulator::PopulateRewardList(const char* listKey, const char* enableKey,
                                                              const Loots& loots,
                                                              bool (*isListed)(const Ref<EncounterLoot>&)) {
    // Copying keeps the order of `loots`, and leaves the vector itself untouched for the other
    // lists.
    Loots listed;
    std::ranges::copy_if(loots, std::back_inserter(listed), isListed);
    widgetData[listKey] = RewardDetailWidgetDataFactory::PopulateRewards(/*dataList=*/{}, listed);
    // Written for an empty list too, so that a section shown for an earlier report is switched off
    // again.
    widgetData[enableKey] = !listed.empty();
}

void EncounterReportDetailDialogPopulator::PopulateSides(const EncounterReportSummary& summary) {
    const auto heroes = Facts::GetEncounterHeroes(*report);
    // These are the values before the first turn. The loop below changes them in place, and
    // without turns they stay as they are.
    HeroDisplays heroDisplays = ReportUI::GetHeroDisplayDataAtStart(heroes);
    // Each call adds one turn to the heroes' totals. Their health after the encounter comes from `summary`.
    for (int turn = 0; turn < static_cast<int>(report->encounterTurns.size()); ++turn)
        ReportUI::FillHeroDisplayDataForTurn(*report, heroes, turn, heroDisplays, summary);

    // `populateSide` reads the heroes' totals through a reference, so it must not be called before
    // the loop above is done.
    const auto participants = Facts::GetParticipantsBySide(*report);
    const auto populateSide = [&](Side side, bool isYours, const char* listKey, const char* infoKey,
                                  const char* enableHeroKey) {
        // `sideDisplay` has the totals of the side. The list also shows how much each hero has contributed to them.
        const SideDisplayData sideDisplay = GetSideDisplayData(participants.At(side), heroDisplays);
        widgetData[listKey] = GetHeroDataList(participants.At(side), heroDisplays, sideDisplay, isYours);
        widgetData[infoKey] = PopulateEncounterHeroSummary(side, heroDisplays, sideDisplay, summary);
        widgetData[enableHeroKey] = HasMainHero(side);
    };
    // Each side of the report is either the player's or the opponent's. The calls below choose the
    // keys by that, so the player's side has the same keys whether it attacked or defended.
    const auto [yours, theirs] = Facts::GetYoursAndTheirsSides(*report);
    populateSide(yours, /*isYours=*/true, "your_participants_list", "your_info", "enable_your_hero");
    populateSide(theirs, /*isYours=*/false, "their_participants_list", "their_info", "enable_their_hero");
    // Counts participants, and not heroes. Two against one gives true if there were turns, and one
    // against one gives false.
    widgetData["has_multiple_contributions_on_any_side"] =
        !Facts::IsInterrupted(*report) && !report->encounterTurns.empty() &&
        (participants.At(yours).Count() > 1 || participants.At(theirs).Count() > 1);
}

// Mixes two sources: health and damage belong to the main hero alone, while the influence and its
// bonuses are those of the whole side. With three participants, the view shows one hero's health
// next to the sum of all three. Damage is negated, so 30 appears as -30. The health itself is
// disabled for a PVE participant.
DictionaryRef
EncounterReportDetailDialogPopulator::PopulateEncounterHeroSummary(Side side, const HeroDisplays& heroDisplays,
                                                                   const SideDisplayData& sideDisplay,
                                                                   const EncounterReportSummary& summary) const {
    // Both this and the hero can be missing. The data is built anyway, so that the view has values
    // for its keys.
    const Ref<EncounterParticipant> participant = ReportUI::GetMainParticipant(*report, side);
    const Ref<EncounterHero> hero = ReportUI::GetMainHero(participant);
    // Without a hero the lookup has no id, so default values take the place of the health and
    // damage.
    const HeroDisplayData display = hero ? heroDisplays.Get(hero->id) : HeroDisplayData();
    const DictionaryRef card;
    HeroWidgetDataFactory::PopulateEncounterHeroCardData(card, hero);
    // Nobody can be knocked out in an encounter without turns.
    const bool isKnockedOut = !report->encounterTurns.empty() && hero && display.encounterHeroCurrentHealth < 1;
    // If the report lacks the main participant of this side, the view shows the side of a player without a hero.
    const DictionaryRef data{
        {"razeze_cube", card},
        {"no_home_razeze", !hero},
        {"is_interrupted", Facts::IsInterrupted(*report)},
        {"is_player", !participant || participant->ownerType == EncounterParticipantType::User},
        {"roomy_img", hero ? Value(EncounterHeroExtensions::GetDisplayedAsset(*hero)) : Value()},
        {"enable_hp", !participant || participant->ownerType != EncounterParticipantType::PVE},
        {"hp_total_dmg_amount", -display.damageTaken},
        {"total_influence", sideDisplay.totalInfluenceCumulative},
        {"total_influence_before_bonus", sideDisplay.baseInfluenceCumulative},
        {"total_bonus", sideDisplay.otherBonusCumulative},
        {"total_critical_hit_amount", sideDisplay.criticalHitBonusCumulative},
        {"total_ally_bonus", sideDisplay.allyBonusCumulative},
        {"roomy_hp_value_after", display.healthRatioAfter},
        {"roomy_hp_value_before", display.healthRatioBefore},
        {"hp_amount", display.encounterHeroCurrentHealth},
        {"enable_value_knockout", isKnockedOut},
        {"total_influence_short", ReportUI::FormatShort(summary.totalStatContributionBySide.At(side))}};
    // The avatar needs a participant, so without one the key is left out. A participant without an
    // avatar id passes 0.
    if (participant)
        data["avatar"] = AvatarWidgetPopulator::PopulateWidgetData(participant->ownerAvatarId.value_or(0), participant);
    return data;
}

bool EncounterReportDetailDialogPopulator::HasMainHero(Side side) const {
    // Uses the same lookup as `PopulateEncounterHeroSummary`, so the flag that enables a hero
    // agrees with "no_home_razeze" in the data of that side.
    return ReportUI::GetMainHero(ReportUI::GetMainParticipant(*report, side)) != nullptr;
}

// Finds the building at the place of the report, stores its id, updates the view, and then calls
// `onFetched` if it is set. The callback can rely on `interiorId` having a value.
void EncounterReportDetailDialogPopulator::FetchInterior(const Callback<>& onFetched) {
    // All paths below end in this callback, including those without a building.
    const Callback<void(Ref<InteriorMapping>)> onInterior{
        this, [this, onFetched](const Ref<InteriorMapping>& interior) {
            // `noBuilding` stands for both a missing type and a missing id of an interior.
            interiorId = interior ? interior->interiorId : MapRoot::noBuilding;
            widgetData["encounter_building_img"] =
                interior ? Value(InteriorMappingExtension::GetBackgroundAddress(*interior)) : Value();
            // `StartRuntimePopulating` doesn't call `SetDirty` itself. Its texts and lists depend
            // on this call too, so a new path through this function must also get here.
            SetDirty();
            onFetched.InvokeIfSet();
        }};
    // `IRealmScene` reads from the map which building is on the tile.
    if (!IRealmScene::current)
        return onInterior(nullptr);
    IRealmScene::current->FetchInteriorTypeAndZone(Place(), [onInterior](int interiorType, int zone) {
        // The type alone doesn't determine the interior; the zone is needed as well. Without a
        // building there is nothing to look up, so null is passed on.
        onInterior(interiorType == MapRoot::noBuilding ? nullptr
                                                       : InteriorMappingUtils::GetInteriorMapping(interiorType, zone));
    });
}

void EncounterReportDetailDialogPopulator::OnViewBreakdownClicked() {
    // An encounter without turns has no rounds to show, so the click does nothing.
    if (!report || report->encounterTurns.empty())
        return;
    // The breakdown shows which skills had an effect. This can depend on the building.
    const bool isInteriorFetched = interiorId.has_value();
    if (isInteriorFetched)
        DisplayViewBreakDown();
    else
        FetchInterior({this, &EncounterReportDetailDialogPopulator::DisplayViewBreakDown});
}

// Needs `interiorId` to have a value, since reading an empty optional is undefined.
// `OnViewBreakdownClicked` ensures this by calling it directly only after its check, and otherwise
// by way of `FetchInterior`.
void EncounterReportDetailDialogPopulator::DisplayViewBreakDown() {
    constexpr int firstRound = 0;
    // The breakdown gets these arguments by position: the report, the index of the round to start
    // with, and the building. Turns are counted from 0.
    ViewManager::Instance().PresentView(detailsBreakdownDialog, {report, firstRound, *interiorId});
}

// Switches just this tip, so both tips can be open at the same time. Nothing but the flag is
// written again, as the lists of loot don't depend on it.
void EncounterReportDetailDialogPopulator::ToggleTipStolen() {
    isStolenGoodsHelpShown = !isStolenGoodsHelpShown;
    widgetData["is_stolen_tip_shown"] = isStolenGoodsHelpShown;
    SetDirty();
}

void EncounterReportDetailDialogPopulator::ToggleTipDestroyed() {
    isDestroyedGoodsHelpShown = !isDestroyedGoodsHelpShown;
    widgetData["is_destroyed_tip_shown"] = isDestroyedGoodsHelpShown;
    SetDirty();
}

void EncounterReportDetailDialogPopulator::Describe(Fields<EncounterReportDetailDialogPopulator>& fields) {
    using Self = EncounterReportDetailDialogPopulator;
    // The texts are the names that data uses for the fields, and they are shorter than those of
    // the members. The fields of the base class are included by `Inherit`.
    fields.Inherit<ReportDetailPopulator>()
        .Add("playerArt", &Self::playerArtAddress)
        .Add("otherPlayerArt", &Self::otherPlayerArtAddress)
        .Add("pveArt", &Self::pveArtAddress)
        .Add("breakdown", &Self::detailsBreakdownDialog)
        .Add("interruptDisplay", &Self::interruptDisplaySettings);
}

const Registration encounterReportDetailDialogPopulator([](TypeRegistry& types) {
    types.Add<EncounterReportDetailDialogPopulator>();
});

} // namespace Pellory
