#pragma once

#include "game/realm/records/site.h"
#include "observation/observable_dictionary.h"
#include "runtime/date_time.h"

namespace Pellory {

struct March;

/// A tile and the sites on it. With more than one it is a building that the player can enter.
struct MultiSite : Object {
    explicit MultiSite(RealmCoordinate xyCoordinate) : xyCoordinate(xyCoordinate) {}

    const RealmCoordinate xyCoordinate;
    ObservableDictionary<int, Ref<Site>> sitesByZCoordinate;
};

class MultiSiteExtension {
public:
    static Ref<Site> GetLobby(const MultiSite& multiSite);
    /// Each parameter is a list of distinct texts, one of which a link must name.
    static ValueDictionary GetNavigationLinkParams(const MultiSite& multiSite);
    /// The name is empty where there is no map to ask.
    static void GetBuildingName(const MultiSite& multiSite, Completion<void(std::string)> callback);
};

/// The marches in the building on a tile.
class MultiSiteMarchUtils {
public:
    static Dictionary<RealmKey, Ref<March>> GetMarchesCurrentlyInMultiSite(RealmCoordinate tile);
    /// The player's own first, and then by arrival.
    static std::vector<Ref<March>> GetPrioritizedMarchesInMultiSite(RealmCoordinate tile);
    /// When the next one leaves or comes in.
    static std::optional<DateTime> GetNextMarchDepartureOrArrivalDateTime(RealmCoordinate tile);
};

} // namespace Pellory
