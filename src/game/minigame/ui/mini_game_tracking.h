/*
 * Offers one function for each of the three logged moments of a game: launch, start and
 * completion. They share `LogMiniGameEvent`, which adds the type and the level, while a completion
 * also carries the result, the target and the score.
 */
#pragma once

#include "app/metrics/base_metrics_delegate.h"
#include "game/minigame/model/item_type.h"

namespace Pellory {

/// Logs metrics about how the mini games are played.
class MiniGameTracking {
public:
    static constexpr const char* MINI_GAME_LAUNCHED = "mini_game_launched";
    static constexpr const char* MINI_GAME_STARTED = "mini_game_started";
    static constexpr const char* MINI_GAME_COMPLETED = "mini_game_completed";

    static void LogMiniGameLaunched(MiniGameType type, int level) { LogMiniGameEvent(MINI_GAME_LAUNCHED, type, level); }
    static void LogMiniGameStarted(MiniGameType type, int level) { LogMiniGameEvent(MINI_GAME_STARTED, type, level); }
    static void LogMiniGameCompleted(MiniGameType type, int level, bool won, int target, int score);

private:
    static void LogMiniGameEvent(const std::string& eventName, MiniGameType type, int level,
                                 const Nuvo::MetricParameters& extraParameters = {});
};

} // namespace Pellory
