#pragma once

namespace Pellory {

/// Plays through the game's main places once, at their real pace. Prints a line for each: the milliseconds of its
/// worst frame, the draw calls of its last one, whether that is the "home" or a "screen" over it, and its name.
void RunTour();

} // namespace Pellory
