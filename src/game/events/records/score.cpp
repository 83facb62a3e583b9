/*
 * Converts scores between packet values and doubles, and replaces unreadable ones.
 */
#include "game/events/records/score.h"

#include "foundation/logging/logging.h"
#include "runtime/fields.h"

namespace Pellory {

void ScoreConverter::Read(const Value& data, double& score, ReadContext& context) {
    try {
        // Only a DataError is handled here. Other exceptions still reach the caller.
        score = FromValue<double>(data, context);
    } catch (const DataError& error) {
        Logging::LogError("Unreadable score: {0}", error.what());
        score = 0;
    }
}

Value ScoreConverter::Write(double score, WriteContext&) {
    return score;
}

} // namespace Pellory
