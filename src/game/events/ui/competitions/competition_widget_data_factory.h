#pragma once

#include "game/events/model/competitions/user_competition_extension.h"
#include "ui/widgets/view_callback.h"

namespace Pellory {

struct CompetitionAction;
struct CompetitionDisplaySetting;
struct CompetitionLeaderboard;
struct CompetitionLeaderboardParticipant;
struct ParticipantContributionLeaderboard;
struct ParticipantContributionLeaderboardItem;

/// The data of the contests' cards, rewards, ways to earn points and leaderboards. A standing may be null, and then
/// stands for a player who has no points.
class CompetitionWidgetDataFactory {
public:
    using ParticipantRewardData = UserCompetitionExtension::ParticipantRewardData;

    static constexpr const char* ABBREVIATED_TIMER_KEY = "abbreviated_timer";
    static constexpr const char* NUMERIC_TIMER_KEY = "numeric_timer";

    /// Fills `data` with the card of a run and, unless it is `shallow`, with how the player stands in it.
    static void PopulateCompetitionInstance(const ValueDictionary& data, const Ref<CompetitionInstance>& instance,
                                            const Ref<UserCompetition>& userCompetition,
                                            const ParticipantRewardData& rewardData,
                                            const CompetitionDisplaySetting& settings, bool shallow = false);
    /// The countdowns of no run at all.
    static void PopulateEmptyCompetitionInstance(const ValueDictionary& data);

    /// The star tiers.
    static ValueList PopulateUserCompetitionFixedLevels(const Ref<UserCompetition>& userCompetition,
                                                        const ParticipantRewardData& rewardData);
    /// The rewards for bands of ranks.
    static ValueList PopulateUserCompetitionLeaderboardLevels(const Ref<UserCompetition>& userCompetition,
                                                              const ParticipantRewardData& rewardData,
                                                              const CompetitionDisplaySetting& settings);
    static ValueList PopulateCompetitionActionGroupSets(const Competition& competition,
                                                        const Ref<UserCompetition>& userCompetition,
                                                        const CompetitionDisplaySetting& settings);
    /// Whether the action counts for a player with that standing.
    static bool IsActionFor(const CompetitionAction& action, const Ref<UserCompetition>& userCompetition);

    static ValueDictionary
    GetCompetitionParticipantLeaderboardData(const CompetitionLeaderboardParticipant& participant);
    static ValueDictionary
    GetGroupCompetitionParticipantLeaderboardData(const CompetitionLeaderboardParticipant& participant);
    static ValueDictionary
    GetParticipantContributionLeaderboardData(const ParticipantContributionLeaderboardItem& item);
    // These append a row for each entry.
    static void PopulateCompetitionLeaderboardParticipants(const ValueList& cells,
                                                           const CompetitionLeaderboard& leaderboard);
    static void PopulateGroupCompetitionLeaderboardParticipants(const ValueList& cells,
                                                                const CompetitionLeaderboard& leaderboard);
    static void PopulateParticipantContributionLeaderboard(const ValueList& cells,
                                                           const ParticipantContributionLeaderboard& contributions);

    /// What every button with "bt_collect_rewards" calls. The rewards burst from the button.
    static ViewCallback GetCollectRewardsHandler();

private:
    static void PopulateCompetitionInstanceInternal(const ValueDictionary& data, const Competition& competition,
                                                    const CompetitionInstance& instance,
                                                    const CompetitionDisplaySetting& settings);
    static void PopulateUserCompetition(const ValueDictionary& data, const Ref<Competition>& competition,
                                        const Ref<CompetitionInstance>& instance,
                                        const Ref<UserCompetition>& userCompetition,
                                        const ParticipantRewardData& rewardData);
};

} // namespace Pellory
