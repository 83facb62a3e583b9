/*
 * Ties names to members for a scheduled run of a competition and for the player's standing in it.
 * The run carries its schedule as a nested record, and the player's record carries its score and
 * rank in the same way. The two sides are joined by number only: `competition_instance_id` of the
 * player's record has the same 64-bit type as `instance_id` of the run.
 */
#include "game/events/records/competition_instance.h"

#include "game/events/records/score.h"
#include "runtime/fields.h"

namespace Pellory {

void CompetitionSchedule::Describe(Fields<CompetitionSchedule>& fields) {
    fields.Add("id", &CompetitionSchedule::id)
        .Add("start_date", &CompetitionSchedule::startDate)
        .Add("end_date", &CompetitionSchedule::endDate)
        .Add("priority", &CompetitionSchedule::priority)
        .Add("properties", &CompetitionSchedule::properties);
}

// Members that are plain integers, such as `visibleStartDate`, hold 0 until they are set, so a
// missing date looks like 0. The optional ones, such as `rewardStartDate`, can be told apart as
// absent.
void CompetitionInstance::Describe(Fields<CompetitionInstance>& fields) {
    fields.Add("instance_id", &CompetitionInstance::instanceId)
        .Add("competition_id", &CompetitionInstance::competitionId)
        .Add("visible_start_date", &CompetitionInstance::visibleStartDate)
        .Add("visible_end_date", &CompetitionInstance::visibleEndDate)
        .Add("progression_start_date", &CompetitionInstance::progressionStartDate)
        .Add("progression_end_date", &CompetitionInstance::progressionEndDate)
        .Add("reward_start_date", &CompetitionInstance::rewardStartDate)
        .Add("reward_end_date", &CompetitionInstance::rewardEndDate)
        .Add("cooldown_end_date", &CompetitionInstance::cooldownEndDate)
        .Add("last_updated_date", &CompetitionInstance::lastUpdatedDate)
        .Add("schedule", &CompetitionInstance::schedule)
        .Add("tag", &CompetitionInstance::tag)
        .Add("schedule_order", &CompetitionInstance::scheduleOrder);
}

// `ScoreConverter` also handles the scores and amounts on the leaderboards, so a change to it
// reaches those records too.
void ParticipantCompetitionProgress::Describe(Fields<ParticipantCompetitionProgress>& fields) {
    fields.Add<ScoreConverter>("score", &ParticipantCompetitionProgress::score)
        .Add("rank", &ParticipantCompetitionProgress::rank)
        .Add("last_updated_date", &ParticipantCompetitionProgress::lastUpdatedDate);
}

// `state` and `global_collect_unlocked` are separate: a new record starts as `UNLOCKED`, yet with
// the rewards flag false.
void UserCompetition::Describe(Fields<UserCompetition>& fields) {
    fields.Add("competition_instance_id", &UserCompetition::competitionInstanceId)
        .Add("class_id", &UserCompetition::classId)
        .Add("division_id", &UserCompetition::divisionId)
        .Add("participant_id", &UserCompetition::participantId)
        .Add("state", &UserCompetition::state)
        .Add("levels_collected", &UserCompetition::levelsCollected)
        .Add("last_collection_date", &UserCompetition::lastCollectionDate)
        .Add("last_updated_date", &UserCompetition::lastUpdatedDate)
        .Add("progress", &UserCompetition::progress)
        .Add("uncollected_levels", &UserCompetition::uncollectedLevels)
        .Add("global_collect_unlocked", &UserCompetition::globalCollectUnlocked)
        .Add("streak", &UserCompetition::streak);
}

} // namespace Pellory
