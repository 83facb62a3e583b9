#pragma once

#include "game/realm/records/site.h"
#include "observation/observable_dictionary.h"
#include "runtime/date_time.h"

namespace Pellory {

struct March;

/// A tile with its sites. If the tile has several sites, it is a building that the player can enter.
struct MultiSite : Object {
    explicit MultiSite(RealmCoordinate xyCoordinate) : xyCoordinate(xyCoordinate) {}

    const RealmCoordinate xyCoordinate;
    ObservableDictionary<int, Ref<Site>> sitesByZCoordinate;
};

class MultiSiteExtension {
public:
    static Ref<Site> GetLobby(const MultiSite& multiSite);
    /// Returns the parameters by which guidance finds this building: the object ids and the target ids of its sites.
    static DictionaryRef GetNavigationLinkParams(const MultiSite& multiSite);
    /// Passes the building's name to `callback`, or an empty text if it isn't known.
    static void GetBuildingName(const MultiSite& multiSite, Completion<void(std::string)> callback);
};

/// Finds the marches that are in the building on a tile.
class MultiSiteMarchUtils {
public:
    static Dictionary<RealmKey, Ref<March>> GetMarchesCurrentlyInMultiSite(RealmCoordinate tile);
    /// Returns the marches in the building, beginning with the player's own. Both groups are sorted by arrival time.
    static std::vector<Ref<March>> GetPrioritizedMarchesInMultiSite(RealmCoordinate tile);
    /// Returns the time at which the next march leaves or enters the building, or null.
    static std::optional<DateTime> GetNextMarchDepartureOrArrivalDateTime(RealmCoordinate tile);
};

} // namespace Pellory
