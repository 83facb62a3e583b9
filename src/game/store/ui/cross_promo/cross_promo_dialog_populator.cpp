#include "app/base_application.h"
#include "engine/data/type_registry.h"
#include "engine/frame/routine.h"
#include "foundation/logging/logging.h"
#include "game/common/ui/awaited_list.h"
#include "game/common/ui/view_widget_populator.h"
#include "game/store/model/cross_promo/cross_promo_api.h"
#include "game/store/model/cross_promo/cross_promo_store.h"
#include "platform/device/url_opener.h"
#include "runtime/fields.h"

namespace Pellory {
namespace {

/// Shows the list of other games that the server advertises. Above the list, a banner shows one game at a time.
class CrossPromoDialogPopulator final : public ViewWidgetPopulator {
public:
    static void Describe(Fields<CrossPromoDialogPopulator>& fields);

private:
    void RuntimeInitialize() override;
    void StartRuntimePopulating() override;
    void StopRuntimePopulating() override { StopSlideshow(); }

    void FetchGames();
    void OnCrossPromos(const Ref<CrossPromoPacket>& packet);
    void Rebuild();
    Routine ShowBanners();
    void StopSlideshow();
    void OnPlayFromBanner();
    void VisitAppStore(int crossPromoId, ClickSource clickedView);

    /// In seconds.
    float intervalBetweenBanners = 3;

    AwaitedList gameListStatus{*this, widgetData};
    std::vector<Ref<CrossPromoGame>> games;
    /// The index of the game that the banner shows.
    int currentIndex = -1;
    int newestGameId = -1;
    Ref<RunningRoutine> slideshow;
};

/// Returns the server's number for this platform. All platforms except Android have the same one.
int PlatformId() {
    return BaseApplication::Instance().ChannelId();
}

DictionaryRef CellOf(const Ref<CrossPromoGame>& game) {
    return {{"title_text", game->title},
            {"description_text", game->description},
            {"logo_address", game->logo},
            {"banner_address", game->banner},
            {"play_params", ListRef{game}}};
}

} // namespace

void CrossPromoDialogPopulator::RuntimeInitialize() {
    widgetData["game_list"] = ListRef();
    // -1 means that the games haven't been fetched yet.
    widgetData["game_count"] = -1;
    widgetData["banner_address"] = nullptr;
    AddCallback("on_play_from_list", [this](const ListRef& args) {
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
    // `gameListStatus` can show a failure, and can repeat the call some seconds later.
    const auto call = gameListStatus.TrackCall(/*repeatAfterFailure=*/{this, &CrossPromoDialogPopulator::FetchGames});
    CrossPromoAPI::GetCrossPromos(PlatformId(), {this, call.OnSuccess(onGames)}, {this, call.OnFailure(onFailure)},
                                  /*retry=*/false);
}

void CrossPromoDialogPopulator::OnCrossPromos(const Ref<CrossPromoPacket>& packet) {
    games = packet->crossPromos;
    Rebuild();
    // Don't store the id if the view has closed, because `Rebuild` hasn't updated `newestGameId` then.
    if (!IsDestroyed())
        CrossPromoStore::Instance().UpdateLastCrossPromo(newestGameId);
}

void CrossPromoDialogPopulator::Rebuild() {
    // The view may have closed while the call was under way.
    if (IsDestroyed())
        return;
    StopSlideshow();
    const ListRef cells;
    for (const Ref<CrossPromoGame>& game : games) {
        cells.Add(CellOf(game));
        // The badge for new games depends on this id.
        newestGameId = std::max(newestGameId, game->id);
    }
    widgetData["game_list"] = cells;
    widgetData["game_count"] = cells.Count();
    gameListStatus.SetIsEmpty(cells.IsEmpty());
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
    // After the player has visited one game, the badge for new games disappears until there is a newer one.
    const auto onLink = [seenId = newestGameId](const Ref<GameLinkPacket>& packet) {
        if (packet->gameLink && !packet->gameLink->url.empty())
            UrlOpener::Open(packet->gameLink->url);
        CrossPromoStore::Instance().UpdateLastCrossPromoViewed(seenId);
    };
    const auto onFailure = [](const Value&, const std::string& message) {
        Logging::LogError("Failed to get game link: {0}", message);
    };
    CrossPromoAPI::CrossPromoGameSelected(PlatformId(), crossPromoId, clickedView, onLink, onFailure,
                                          /*retry=*/true);
}

void CrossPromoDialogPopulator::Describe(Fields<CrossPromoDialogPopulator>& fields) {
    fields.Inherit<ViewWidgetPopulator>().Add("intervalBetweenBanners",
                                              &CrossPromoDialogPopulator::intervalBetweenBanners);
}

const Registration crossPromoDialogPopulator([](TypeRegistry& types) { types.Add<CrossPromoDialogPopulator>(); });

} // namespace Pellory
