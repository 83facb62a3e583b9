#pragma once

#include "runtime/value.h"

namespace Pellory {

/// Creates answers for `GameTest::Receive` that the tests of many features need.
class Answers {
public:
    /// Returns an answer that contains the room on this land. `buildingId` says which kind of room it is, and equals
    /// `landId` by default.
    static DictionaryRef Land(int landId, int level = 1, std::optional<int> buildingId = {});
    static DictionaryRef Points(int points);
    /// Returns an answer with a requirement at level 1, such as a novelty that was introduced to the player.
    static DictionaryRef Requirement(int id);
    /// Returns an answer with a research for level 1 that is under way. It began `secondsSpent` seconds ago.
    static DictionaryRef Research(int researchId, int secondsLeft, int secondsSpent);
};

} // namespace Pellory
