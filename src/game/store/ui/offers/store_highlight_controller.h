#pragma once

#include "foundation/singletons/singleton_behaviour.h"
#include "game/common/records/timer_state.h"
#include "game/store/records/product_details.h"
#include "observation/observable_object.h"
#include "observation/observation_set.h"
#include "runtime/hash_set.h"
#include "ui/views/view_controller.h"

namespace Pellory {

/// Chooses the one promotion that the game advertises outside of the store, and opens it by itself. Every promotion has
/// its turn before one comes again.
class StoreHighlightController final : public SingletonBehaviour<StoreHighlightController> {
public:
    static constexpr const char* PREVIOUSLY_HIGHLIGHTED_PROMOS = "previously_highlighted_promos";
    static constexpr const char* PREVIOUSLY_HIGHLIGHTED_IN_COOLDOWN_PROMOS =
        "previously_highlighted_in_cooldown_promos";

    /// Nothing opens while the player is looking at what a purchase gave.
    bool IsRewardDisplayOpen() const { return isRewardDisplayOpen; }
    void SetIsRewardDisplayOpen(bool isOpen);

    void UpdateHighlightedProduct();

    /// Null for none.
    static ObservableObject<Ref<AbstractPromoProductDetails>> highlightedPromo;

private:
    using Promo = Ref<AbstractPromoProductDetails>;

    void OnStart() override;

    void OnHighlightProductDetailsUpdate();
    void ObserveProductCooldownTimers();
    void OnTimerStateUpdate(TimerState timerState);

    static void RefreshExistingHighlightPromo();
    Promo GetHighlightPromo(bool includePreviouslySeen);
    bool CanShowHighlightPopup(bool ignoreSessionLimit) const;
    void ShowHighlightPopup();

    // The products that have opened by themselves, by hashed id. They are kept from one launch to the next.

    HashSet<int>& FetchAlreadyHighlightedPromosIfNecessary(const std::string& preferenceKey);
    bool HasPromoAlreadyBeenHighlighted(const std::string& preferenceKey, int promoHash);
    void SetPromoAsHighlighted(const std::string& preferenceKey, int promoHash, bool clearList);

    bool isRewardDisplayOpen = false;
    std::optional<ViewHash> lastHighlightPopupViewHash;
    Dictionary<std::string, HashSet<int>> previouslyHighlightedPromoMap;
    ObservationSet observedTimerTrackers;
    ObservationSet blockObservation;
};

} // namespace Pellory
