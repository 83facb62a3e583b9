#pragma once

#include "runtime/dictionary.h"
#include "runtime/enum_names.h"
#include "runtime/fields_fwd.h"

#include <optional>
#include <vector>

namespace Pellory {

struct CompetitionSchedule : Object {
    int id = 0;
    int64_t startDate = 0;
    std::optional<int64_t> endDate;
    int priority = 0;
    Dictionary<std::string, std::string> properties;

    static void Describe(Fields<CompetitionSchedule>& fields);
};

/// One scheduled run of a competition, with the dates at which each phase begins and ends. A phase without an end date
/// never ends, and without `cooldownEndDate` there is no cooldown.
struct CompetitionInstance : Object {
    int64_t instanceId = 0;
    int competitionId = 0;
    int64_t visibleStartDate = 0;
    std::optional<int64_t> visibleEndDate;
    /// Points can be earned from this date until `progressionEndDate`.
    int64_t progressionStartDate = 0;
    std::optional<int64_t> progressionEndDate;
    std::optional<int64_t> rewardStartDate;
    std::optional<int64_t> rewardEndDate;
    std::optional<int64_t> cooldownEndDate;
    int64_t lastUpdatedDate = 0;
    Ref<CompetitionSchedule> schedule;
    int64_t tag = 0;
    std::optional<int> scheduleOrder;

    static void Describe(Fields<CompetitionInstance>& fields);
};

struct ParticipantCompetitionProgress : Object {
    /// Screens show the score without its fraction.
    double score = 0;
    std::optional<int> rank;
    int64_t lastUpdatedDate = 0;

    static void Describe(Fields<ParticipantCompetitionProgress>& fields);
};

NAMED_ENUM(UserCompetitionState, UNLOCKED, LOCKED);

/// The player's progress in one competition instance.
struct UserCompetition : Object {
    using State = UserCompetitionState;

    int64_t competitionInstanceId = 0;
    /// The class into which the server has put the player. It decides which reward levels and which actions of the
    /// competition apply to them.
    int classId = 0;
    int divisionId = 0;
    /// The id of the participant, such as the player or their crew. Empty if the player doesn't take part.
    std::optional<int> participantId;
    State state = State::UNLOCKED;
    std::vector<int> levelsCollected;
    std::optional<int64_t> lastCollectionDate;
    int64_t lastUpdatedDate = 0;
    Ref<ParticipantCompetitionProgress> progress;
    std::vector<int> uncollectedLevels;
    /// Whether the competition's rewards are unlocked. Some competitions require a purchase for that; see
    /// `CompetitionProperties::unlockProductId`.
    bool globalCollectUnlocked = false;
    std::optional<int> streak;

    static void Describe(Fields<UserCompetition>& fields);
};

} // namespace Pellory
