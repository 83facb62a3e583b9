#pragma once

namespace Pellory {

/// Visits the most important places of the game, `rounds` times. If `isPainted` is true, the processor also paints the
/// frames, at the real frame rate. The process then needs more memory, for textures that are otherwise in the memory of
/// a graphics card.
///
/// For each place, the function prints one line with these values: the processor time of the worst frame in
/// milliseconds, the draw calls of the last frame, the highest memory use of the process so far in megabytes, "screen"
/// if a dialog is open or else "home", and the name of the place. If the frames aren't painted, the first two values
/// are 0.
void RunTour(int rounds, bool isPainted);

} // namespace Pellory
