#pragma once

#include "engine/frame/routine.h"
#include "game/common/ui/awaited_list.h"
#include "game/common/ui/view_widget_populator.h"
#include "game/store/model/cross_promo/cross_promo_api.h"

namespace Pellory {

/// The other games that the server promotes, beneath a banner that shows one after the other.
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

    AwaitedList list{*this, widgetData};
    std::vector<Ref<CrossPromoGame>> games;
    /// Of the banner that is shown.
    int currentIndex = -1;
    int highestId = -1;
    Ref<RunningRoutine> slideshow;
};

} // namespace Pellory
