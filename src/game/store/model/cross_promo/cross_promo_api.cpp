/*
 * Binds the cross-promotion records to the field names used by the server, and sends the requests
 * that return them. Each request passes its callbacks straight to `Call`, so nothing is stored
 * here and it is up to the caller to put a result into the store.
 */
#include "game/store/model/cross_promo/cross_promo_api.h"

namespace Pellory {

// The strings are the names on the server's side and the pointers say which member each one fills.
// A member can be renamed freely, but a changed string no longer matches the server's data.
void CrossPromoGame::Describe(Fields<CrossPromoGame>& fields) {
    fields.Add("id", &CrossPromoGame::id)
        .Add("title", &CrossPromoGame::title)
        .Add("description", &CrossPromoGame::description)
        .Add("logo", &CrossPromoGame::logo)
        .Add("banner", &CrossPromoGame::banner)
        .Add("package_name", &CrossPromoGame::packageName);
}

void CrossPromoPacket::Describe(Fields<CrossPromoPacket>& fields) {
    fields.Add("cross_promos", &CrossPromoPacket::crossPromos);
}

void LastCrossPromoPacket::Describe(Fields<LastCrossPromoPacket>& fields) {
    fields.Add("last_cross_promo_id", &LastCrossPromoPacket::lastCrossPromoId);
}

void GameLink::Describe(Fields<GameLink>& fields) {
    fields.Add("url", &GameLink::url);
}

void GameLinkPacket::Describe(Fields<GameLinkPacket>& fields) {
    fields.Add("game_link", &GameLinkPacket::gameLink);
}

void CrossPromoAPI::GetLastCrossPromoId(int channelId, RemoteSuccessCallback<Ref<LastCrossPromoPacket>> success,
                                        RemoteFailureCallback<> failure, bool retry) {
    Call("game/cross_promo/get_last_cross_promo_id/", {{"channel_id", channelId}}, success, failure, {.retry = retry});
}

void CrossPromoAPI::GetCrossPromos(int channelId, RemoteSuccessCallback<Ref<CrossPromoPacket>> success,
                                   RemoteFailureCallback<> failure, bool retry) {
    Call("game/cross_promo/get_cross_promos/", {{"channel_id", channelId}}, success, failure, {.retry = retry});
}

// Reports which promotion was chosen and from which view, and gets back the link to open, wrapped
// in a `GameLinkPacket`.
void CrossPromoAPI::CrossPromoGameSelected(int channelId, int crossPromoId, ClickSource clickedView,
                                           RemoteSuccessCallback<Ref<GameLinkPacket>> success,
                                           RemoteFailureCallback<> failure, bool retry) {
    Call("game/cross_promo/on_click/",
         {{"channel_id", channelId}, {"cross_promo_id", crossPromoId}, {"clicked_view", clickedView}}, success, failure,
         {.retry = retry});
}

// Unlike the other requests, this one uses the socket options and its success callback receives no
// packet. Success therefore only tells the caller that the request was accepted, not what the code
// is.
void CrossPromoAPI::GetCrossPromoCode(RemoteSuccessCallback<> success, RemoteFailureCallback<> failure, bool retry) {
    Call("game/cross_promo/get_token_for_active_campaign", {}, success, failure, OverSocket(retry));
}

} // namespace Pellory
