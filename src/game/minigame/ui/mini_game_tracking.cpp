/*
 * Builds the parameters of the mini game events, with the type and the level in each, and passes
 * them to the shared metrics manager.
 */
#include "game/minigame/ui/mini_game_tracking.h"

#include "app/metrics/shared_metrics_manager.h"

namespace Pellory {

void MiniGameTracking::LogMiniGameCompleted(MiniGameType type, int level, bool won, int target, int score) {
    // The result is logged as a number, 1 for a won run and 0 for a lost one.
    LogMiniGameEvent(MINI_GAME_COMPLETED, type, level,
                     {{"mini_game_win", won ? 1 : 0}, {"mini_game_target", target}, {"mini_game_score", score}});
}

void MiniGameTracking::LogMiniGameEvent(const std::string& eventName, MiniGameType type, int level,
                                        const MetricParameters& extraParameters) {
    const DictionaryRef parameters{{"mini_game_type", EnumName(type)}, {"mini_game_level", level}};
    // Without extra parameters, as for a launch or a start, this loops over an empty dictionary.
    for (const auto& [name, value] : extraParameters.value_or(DictionaryRef()))
        parameters.Set(name, value);
    SharedMetricsManager::LogEvent(eventName, parameters);
}

} // namespace Pellory
