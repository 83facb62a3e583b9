/*
 * Builds the answers for running researches and owned requirements, so that tests can pass them on
 * to Receive and change the player's state.
 */
#pragma once

#include "tests/game/harness/game_fixture.h"

namespace Pellory {

/// Creates the answers of research calls. All times are in seconds from now.
class ResearchTest : public GameTest {
protected:
    static DictionaryRef RunningResearch(int id, int level, int seconds) {
        return {{"research_id", id}, {"level", level}, {"start_date", Now()}, {"completion_date", Now() + seconds}};
    }

    // Without seconds, the entry has no expiry_date at all. The outer key repeats the id as text.
    static DictionaryRef OwnedRequirement(int id, int level, std::optional<int> seconds = {}) {
        const DictionaryRef userRequirement{{"requirement_id", id}, {"level", level}, {"last_updated", Now()}};
        if (seconds)
            userRequirement.Set("expiry_date", Now() + *seconds);
        return {{"user_requirements", DictionaryRef{{std::to_string(id), userRequirement}}}};
    }

    void ReceiveResearch(int id, int level, int seconds) {
        Receive(DictionaryRef{{"research", RunningResearch(id, level, seconds)}});
    }
};

} // namespace Pellory
