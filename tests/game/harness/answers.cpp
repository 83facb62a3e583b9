#include "tests/game/harness/answers.h"

#include "game/core/stores/time_sync_store.h"

namespace Pellory {
namespace {

int NextVersion() {
    static int version = 0;
    return ++version;
}

} // namespace

ValueDictionary Answers::Land(int landId, int level, std::optional<int> buildingId) {
    const ValueDictionary land{{"land_id", landId},
                               {"state", 600},
                               {"building_id", buildingId.value_or(landId)},
                               {"building_level", level},
                               {"row_version", NextVersion()}};
    return {{"user_lands", ValueDictionary{{std::to_string(landId), land}}}};
}

ValueDictionary Answers::Points(int points) {
    return {{"bank_account", ValueDictionary{{"points", points}, {"version", NextVersion()}}}};
}

ValueDictionary Answers::Requirement(int id) {
    return {{"user_requirements",
             ValueDictionary{{std::to_string(id), ValueDictionary{{"requirement_id", id}, {"level", 1}}}}}};
}

ValueDictionary Answers::Research(int researchId, int secondsLeft, int secondsSpent) {
    const auto now = static_cast<int>(TimeSyncStore::Instance().CurrentServerTimestamp());
    const ValueDictionary research{{"research_id", researchId},
                                   {"level", 1},
                                   {"start_date", now - secondsSpent},
                                   {"completion_date", now + secondsLeft}};
    return {{"research", research}};
}

} // namespace Pellory
