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

/// Creates the widget data of competitions: their cards, rewards, ways to earn points and leaderboards.
/// `userCompetition` is the player's progress, and may be null.
class CompetitionWidgetDataFactory {
public:
    using ParticipantRewardData = UserCompetitionExtension::ParticipantRewardData;

    static constexpr const char* ABBREVIATED_TIMER_KEY = "abbreviated_timer";
    static constexpr const char* NUMERIC_TIMER_KEY = "numeric_timer";

    /// Fills `data` with the card of the competition instance. Unless `withoutUserData` is set, the card includes the
    /// player's progress.
    static void PopulateCompetitionInstance(const DictionaryRef& data, const Ref<CompetitionInstance>& instance,
                                            const Ref<UserCompetition>& userCompetition,
                                            const ParticipantRewardData& rewardData,
                                            const CompetitionDisplaySetting& settings, bool withoutUserData = false);
    /// Writes empty timers into `data`, for a card that shows no competition.
    static void PopulateEmptyCompetitionInstance(const DictionaryRef& data);

    /// Returns the widget data of the rewards that players get for their score.
    static ListRef PopulateUserCompetitionFixedLevels(const Ref<UserCompetition>& userCompetition,
                                                      const ParticipantRewardData& rewardData);
    /// Returns the widget data of the rewards that players get for their rank on the leaderboard.
    static ListRef PopulateUserCompetitionLeaderboardLevels(const Ref<UserCompetition>& userCompetition,
                                                            const ParticipantRewardData& rewardData,
                                                            const CompetitionDisplaySetting& settings);
    static ListRef PopulateCompetitionActionGroupSets(const Competition& competition,
                                                      const Ref<UserCompetition>& userCompetition,
                                                      const CompetitionDisplaySetting& settings);
    /// Whether the action earns points for this player; see `CompetitionAction::classId`.
    static bool IsActionFor(const CompetitionAction& action, const Ref<UserCompetition>& userCompetition);

    static DictionaryRef GetCompetitionParticipantLeaderboardData(const CompetitionLeaderboardParticipant& participant);
    static DictionaryRef
    GetGroupCompetitionParticipantLeaderboardData(const CompetitionLeaderboardParticipant& participant);
    static DictionaryRef GetParticipantContributionLeaderboardData(const ParticipantContributionLeaderboardItem& item);
    // This and the next two functions append a cell to `cells` for each entry of the leaderboard.
    static void PopulateCompetitionLeaderboardParticipants(const ListRef& cells,
                                                           const CompetitionLeaderboard& leaderboard);
    static void PopulateGroupCompetitionLeaderboardParticipants(const ListRef& cells,
                                                                const CompetitionLeaderboard& leaderboard);
    static void PopulateParticipantContributionLeaderboard(const ListRef& cells,
                                                           const ParticipantContributionLeaderboard& contributions);

    /// Returns the callback for buttons that collect the rewards of a competition. The button must pass the entry
    /// "bt_collect_rewards" of the widget data as its arguments. The reveal of the rewards starts at the button.
    static ViewCallback GetCollectRewardsHandler();

private:
    static void PopulateGeneralData(const DictionaryRef& data, const Competition& competition,
                                    const CompetitionInstance& instance, const CompetitionDisplaySetting& settings);
    static void PopulateUserCompetition(const DictionaryRef& data, const Ref<Competition>& competition,
                                        const Ref<CompetitionInstance>& instance,
                                        const Ref<UserCompetition>& userCompetition,
                                        const ParticipantRewardData& rewardData);
};

} // namespace Pellory
