#pragma once

namespace Pellory {

struct GameConfig;

/// Returns a period from the server's configuration, in seconds. If the period is 0, this returns 60, because the
/// client would otherwise poll in every frame.
int PollPeriod(int GameConfig::* periodField);

} // namespace Pellory
