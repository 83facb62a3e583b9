#pragma once

#include "game/realm/records/march_type.h"
#include "game/realm/records/site.h"
#include "tests/launch/launch_fixture.h"

namespace Pellory {

/// Base of the tests that play in the city.
class CityLaunchTest : public LaunchTest {
protected:
    /// Returns a site of this type that isn't on an upper floor, or null if the client knows none. `definition` is the
    /// id of the row that describes the site, such as a certain rival or job.
    static Ref<Site> FindSite(SiteType type, int definition = 1);
    static Ref<Site> FindHomeOf(int userId);

    void EnterCity();
    /// Waits until the city has loaded and its camera has stopped.
    void AwaitCity();
    /// Enters the city if necessary, moves the camera to the site, and taps the site.
    void TapInCity(const Site& site);

    /// Sends hero 1 of the player to a rival, without using any screens.
    void SendTo(const Site& rival);
    /// Returns the parameters with which `server.Perform` sends a hero to the site.
    static DictionaryRef MarchTo(const Site& site, Intent intent, int heroType = 1);

    static bool IsEverybodyHome();
};

} // namespace Pellory
