#pragma once

namespace Pellory {

/// Plays through the game's main places, when painted at their real pace. Prints a line for each: the milliseconds of
/// its worst frame, the draw calls of its last one, the megabytes that the process has needed at most so far, whether
/// that is the "home" or a "screen" over it, and its name. Painting takes memory that a graphics card would have.
void RunTour(int rounds, bool isPainted);

} // namespace Pellory
