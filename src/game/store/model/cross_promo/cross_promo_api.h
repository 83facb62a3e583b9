/*
 * Declares the records and requests for advertising other games: fetch the newest promotion id or
 * the full list for a channel, then report a selection to obtain the game's link. Each record
 * lists its own fields through `Describe`, so a new member also needs an entry there.
 */
#pragma once

#include "net/base_api.h"

namespace Pellory {

/// Another game that this game advertises.
struct CrossPromoGame : Object {
    /// The id of the promotion. Newer promotions have larger ids.
    int id = 0;
    std::string title;
    std::string description;
    std::string logo;
    std::string banner;
    std::string packageName;

    static void Describe(Fields<CrossPromoGame>& fields);
};

struct CrossPromoPacket : Object {
    std::vector<Ref<CrossPromoGame>> crossPromos;

    static void Describe(Fields<CrossPromoPacket>& fields);
};

// Carries just the newest id, which is enough to decide on a badge without loading the whole list.
struct LastCrossPromoPacket : Object {
    int lastCrossPromoId = 0;

    static void Describe(Fields<LastCrossPromoPacket>& fields);
};

struct GameLink : Object {
    std::string url;

    static void Describe(Fields<GameLink>& fields);
};

// The link is a nested object and not a plain string, so check `gameLink` for null before reading
// its `url`.
struct GameLinkPacket : Object {
    Ref<GameLink> gameLink;

    static void Describe(Fields<GameLinkPacket>& fields);
};

// The values are sent to the server, so they must keep their numbers: 1 for the list and, by
// counting on, 2 for the banner.
enum class ClickSource { VIEW_FROM_LIST = 1, VIEW_FROM_BANNER };

class CrossPromoAPI : public BaseAPI {
public:
    // The callbacks are optional here, unlike in the requests below, so the call can be made with
    // a channel alone.
    static void GetLastCrossPromoId(int channelId, RemoteSuccessCallback<Ref<LastCrossPromoPacket>> success = {},
                                    RemoteFailureCallback<> failure = {}, bool retry = false);
    static void GetCrossPromos(int channelId, RemoteSuccessCallback<Ref<CrossPromoPacket>> success,
                               RemoteFailureCallback<> failure, bool retry);
    static void CrossPromoGameSelected(int channelId, int crossPromoId, ClickSource clickedView,
                                       RemoteSuccessCallback<Ref<GameLinkPacket>> success,
                                       RemoteFailureCallback<> failure, bool retry);
    /// Asks for the player's promo code, which arrives in `CrossPromoStore::activeCampaign`.
    static void GetCrossPromoCode(RemoteSuccessCallback<> success, RemoteFailureCallback<> failure, bool retry);
};

} // namespace Pellory
