/*
 * Builds server answers as dictionaries in the shape that the stores read. Rows for lands and for
 * points draw their versions from one shared counter, so a row built later has a higher version
 * than the ones before it.
 */
#include "tests/game/harness/answers.h"

#include "game/core/stores/time_sync_store.h"

namespace Pellory {
namespace {

// The counter isn't reset between tests. Versions follow the order of creation, so an answer that
// is built first but delivered last carries the lower number.
int NextVersion() {
    static int version = 0;
    return ++version;
}

} // namespace

DictionaryRef Answers::Land(int landId, int level, std::optional<int> buildingId) {
    const DictionaryRef land{{"land_id", landId},
                             {"state", 600},
                             {"building_id", buildingId.value_or(landId)},
                             {"building_level", level},
                             {"row_version", NextVersion()}};
    return {{"user_lands", DictionaryRef{{std::to_string(landId), land}}}};
}

DictionaryRef Answers::Points(int points) {
    return {{"bank_account", DictionaryRef{{"points", points}, {"version", NextVersion()}}}};
}

DictionaryRef Answers::Requirement(int id) {
    return {{"user_requirements",
             DictionaryRef{{std::to_string(id), DictionaryRef{{"requirement_id", id}, {"level", 1}}}}}};
}

DictionaryRef Answers::Research(int researchId, int secondsLeft, int secondsSpent) {
    // Both dates derive from one reading of the server clock. With 30 seconds left and 10 spent,
    // the research lasts exactly 40.
    const auto now = static_cast<int>(TimeSyncStore::Instance().CurrentServerTimestamp());
    const DictionaryRef research{{"research_id", researchId},
                                 {"level", 1},
                                 {"start_date", now - secondsSpent},
                                 {"completion_date", now + secondsLeft}};
    return {{"research", research}};
}

} // namespace Pellory
