#include "game/store/ui/cross_promo/cross_promo_dialog_populator.h"

#include "app/base_application.h"
#include "foundation/logging/logging.h"
#include "game/store/model/cross_promo/cross_promo_store.h"
#include "platform/device/url_opener.h"
#include "runtime/fields.h"

namespace Pellory {
namespace {

int ChannelId() {
    return BaseApplication::Instance().ChannelId();
}

ValueDictionary CellOf(const Ref<CrossPromoGame>& game) {
    return {{"title_text", game->title},
            {"description_text", game->description},
            {"logo_address", game->logo},
            {"banner_address", game->banner},
            {"play_params", ValueList{game}}};
}

} // namespace

void CrossPromoDialogPopulator::RuntimeInitialize() {
    widgetData["game_list"] = ValueList();
    widgetData["game_count"] = -1;
    widgetData["banner_address"] = nullptr;
    AddCallback("on_play_from_list", [this](const ValueList& args) {
        VisitAppStore(args.Get(0).As<Ref<CrossPromoGame>>()->id, ClickSource::VIEW_FROM_LIST);
    });
    AddCallback("on_play_from_banner", &CrossPromoDialogPopulator::OnPlayFromBanner);
}

void CrossPromoDialogPopulator::StartRuntimePopulating() {
    FetchGames();
}

void CrossPromoDialogPopulator::FetchGames() {
    const auto onGames = [this](const Ref<CrossPromoPacket>& packet) { OnCrossPromos(packet); };
    const auto onFailure = [this](const Value&, const std::string& message) {
        Logging::LogError("Failed to get cross promos: {0}", message);
        Rebuild();
    };
    const auto call = list.Begin({this, &CrossPromoDialogPopulator::FetchGames});
    CrossPromoAPI::GetCrossPromos(ChannelId(), {this, call.Then(onGames)}, {this, call.Failed({this, onFailure})},
                                  false);
}

void CrossPromoDialogPopulator::OnCrossPromos(const Ref<CrossPromoPacket>& packet) {
    games = packet->crossPromos;
    Rebuild();
}

void CrossPromoDialogPopulator::Rebuild() {
    // The view may have closed since it asked.
    if (IsDestroyed())
        return;
    StopSlideshow();
    const ValueList cells;
    for (const Ref<CrossPromoGame>& game : games) {
        cells.Add(CellOf(game));
        highestId = std::max(highestId, game->id);
    }
    widgetData["game_list"] = cells;
    widgetData["game_count"] = cells.Count();
    list.SetEmpty(cells.IsEmpty());
    CrossPromoStore::Instance().UpdateLastCrossPromo(highestId);
    if (Node().IsActiveInHierarchy())
        slideshow = StartRoutine(ShowBanners());
    SetDirty();
}

Routine CrossPromoDialogPopulator::ShowBanners() {
    while (!games.empty()) {
        currentIndex = (currentIndex + 1) % static_cast<int>(games.size());
        widgetData["banner_address"] = games[currentIndex]->banner;
        SetDirty();
        co_await Seconds(intervalBetweenBanners);
    }
}

void CrossPromoDialogPopulator::StopSlideshow() {
    StopRoutine(std::exchange(slideshow, nullptr));
}

void CrossPromoDialogPopulator::OnPlayFromBanner() {
    if (currentIndex >= 0 && currentIndex < static_cast<int>(games.size()))
        VisitAppStore(games[currentIndex]->id, ClickSource::VIEW_FROM_BANNER);
}

void CrossPromoDialogPopulator::VisitAppStore(int crossPromoId, ClickSource clickedView) {
    const auto onLink = [seen = highestId](const Ref<GameLinkPacket>& packet) {
        if (packet->gameLink && !packet->gameLink->url.empty())
            UrlOpener::Open(packet->gameLink->url);
        CrossPromoStore::Instance().UpdateLastCrossPromoViewed(seen);
    };
    const auto onFailure = [](const Value&, const std::string& message) {
        Logging::LogError("Failed to get game link: {0}", message);
    };
    CrossPromoAPI::CrossPromoGameSelected(ChannelId(), crossPromoId, clickedView, onLink, onFailure, true);
}

void CrossPromoDialogPopulator::Describe(Fields<CrossPromoDialogPopulator>& fields) {
    fields.Inherit<ViewWidgetPopulator>().Add("intervalBetweenBanners",
                                              &CrossPromoDialogPopulator::intervalBetweenBanners);
}

} // namespace Pellory
