#pragma once

#include "runtime/value.h"

namespace Pellory {

/// Answers that tests of many features need, for `GameTest::Receive`. Each is newer than all before it.
class Answers {
public:
    /// A built land, whose building has the land's id unless another is given.
    static ValueDictionary Land(int landId, int level = 1, std::optional<int> buildingId = {});
    static ValueDictionary Points(int points);
    /// Something that the player holds, such as a novelty that they have heard of.
    static ValueDictionary Requirement(int id);
    /// The first level of a research that is under way. Times are in seconds from now.
    static ValueDictionary Research(int researchId, int secondsLeft, int secondsSpent);
};

} // namespace Pellory
