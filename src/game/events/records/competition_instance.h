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

/// One scheduled run of a competition. A phase without an end date never ends.
struct CompetitionInstance : Object {
    int64_t instanceId = 0;
    int competitionId = 0;
    int64_t visibleStartDate = 0;
    std::optional<int64_t> visibleEndDate;
    /// Points count between these two.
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
    /// Shown without its fraction.
    double score = 0;
    std::optional<int> rank;
    int64_t lastUpdatedDate = 0;

    static void Describe(Fields<ParticipantCompetitionProgress>& fields);
};

NAMED_ENUM(UserCompetitionState, UNLOCKED, LOCKED);

/// The player's standing in one run.
struct UserCompetition : Object {
    using State = UserCompetitionState;

    int64_t competitionInstanceId = 0;
    /// Selects the reward levels and the actions.
    int classId = 0;
    int divisionId = 0;
    /// The player or group that competes; none when the player takes no part.
    std::optional<int> participantId;
    State state = State::UNLOCKED;
    std::vector<int> levelsCollected;
    std::optional<int64_t> lastCollectionDate;
    int64_t lastUpdatedDate = 0;
    Ref<ParticipantCompetitionProgress> progress;
    std::vector<int> uncollectedLevels;
    /// The premium unlock was bought.
    bool globalCollectUnlocked = false;
    std::optional<int> streak;

    static void Describe(Fields<UserCompetition>& fields);
};

} // namespace Pellory
