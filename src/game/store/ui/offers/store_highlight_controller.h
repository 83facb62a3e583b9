#pragma once

#include "foundation/singletons/singleton_behaviour.h"
#include "game/common/records/timer_state.h"
#include "game/store/records/product_details.h"
#include "observation/observable_object.h"
#include "observation/observation_set.h"
#include "runtime/hash_set.h"
#include "ui/views/view_controller.h"

namespace Pellory {

/// Chooses the promotion that the game highlights outside of the shop, and opens its view. Prefers promotions that it
/// hasn't opened before.
class StoreHighlightController final : public SingletonBehaviour<StoreHighlightController> {
public:
    static constexpr const char* PREVIOUSLY_HIGHLIGHTED_PROMOS = "previously_highlighted_promos";
    static constexpr const char* PREVIOUSLY_HIGHLIGHTED_IN_COOLDOWN_PROMOS =
        "previously_highlighted_in_cooldown_promos";

    /// Whether the rewards of a purchase are being shown. This class opens no promotion during this time.
    bool IsRewardDisplayOpen() const { return isRewardDisplayOpen; }
    void SetIsRewardDisplayOpen(bool isOpen);

    void UpdateHighlightedProduct();

    /// Null if no promotion is highlighted.
    static ObservableObject<Ref<AbstractPromoProductDetails>> highlightedPromo;

private:
    using Promo = Ref<AbstractPromoProductDetails>;

    void OnStart() override;

    void OnHighlightProductDetailsUpdate();
    void ObserveProductCooldownTimers();
    void OnTimerStateUpdate(TimerState timerState);

    static void RefreshExistingHighlightPromo();
    Promo GetHighlightPromo(bool includePreviouslySeen);
    /// Opens the view of the promotion if `CanShowHighlightPopup` allows it, and remembers this. If other views are in
    /// the way, calls `UpdateHighlightedProduct` when they have closed. Set `clearSeenList` if there is no unseen
    /// promotion to open, so that the seen ones can get their turn again.
    void OpenPopupIfPossible(const AbstractPromoProductDetails& promo, bool clearSeenList);
    bool CanShowHighlightPopup(bool ignoreSessionLimit) const;
    void ShowPopupOfHighlightedPromo();

    // The next three functions remember on the device which promotions have already been opened.

    HashSet<int>& FetchAlreadyHighlightedPromosIfNecessary(const std::string& preferenceKey);
    bool HasPromoAlreadyBeenHighlighted(const std::string& preferenceKey, int promoHash);
    void SetPromoAsHighlighted(const std::string& preferenceKey, int promoHash, bool clearSeenList);

    bool isRewardDisplayOpen = false;
    std::optional<ViewHash> lastHighlightPopupViewHash;
    Dictionary<std::string, HashSet<int>> previouslyHighlightedPromoMap;
    ObservationSet observedTimerTrackers;
    ObservationSet blockObservation;
};

} // namespace Pellory
