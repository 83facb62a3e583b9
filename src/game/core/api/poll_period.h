#pragma once

namespace Pellory {

struct GameConfig;

/// One of the configuration's periods, in seconds. One that the server left out counts as a minute,
/// since its default of 0 would mean a call in every frame.
int PollPeriod(int GameConfig::* period);

} // namespace Pellory
