#pragma once

#include "game/realm/records/march_type.h"
#include "game/realm/records/site.h"
#include "tests/journeys/launch_fixture.h"

namespace Pellory {

/// Goes about the city.
class CityLaunchTest : public LaunchTest {
protected:
    /// Null until it is known. A rival, a job and the like go by their row in the tables.
    static Ref<Site> FindSite(SiteType type, int definition = 1);
    static Ref<Site> FindHomeOf(int userId);

    void EnterCity();
    /// Until it rests.
    void AwaitCity();
    /// Enters the city if need be, brings the place into view, and taps it there.
    void TapInCity(const Site& site);

    /// Past the screens. Sends the player's first hero to a rival.
    void SendTo(const Site& rival);
    /// To that place, for `server.Perform`.
    static ValueDictionary MarchTo(const Site& site, Intent intent, int heroType = 1);

    static bool IsEverybodyHome();
};

} // namespace Pellory
