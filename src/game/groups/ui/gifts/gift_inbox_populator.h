/*
 * Drives a view with two tabs of gifts, one for those still pending and one for those already
 * answered. Pending gifts come from a shared store and are cut to the number of pages shown,
 * whereas the history is requested page by page and gathered in a dictionary of its own. Both
 * paths end in `RefreshList`, which rebuilds the tab's cells from the sorted gifts.
 */
#pragma once

#include "foundation/localization/localized_string.h"
#include "game/common/ui/awaited_list.h"
#include "game/common/ui/tab_metrics_view_populator.h"
#include "game/common/ui/user_preview_cache.h"
#include "net/remote_callbacks.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

class TabWidgetDataHelper;
struct GiftRequest;

/// The gifts that wait for an answer, and those that have had one. Both come page by page.
class GiftInboxPopulator final : public TabMetricsViewPopulator {
public:
    // The order matters: `GiftHistory` is compared with the index of the selected tab, so it must
    // stay the second value.
    enum class Tab { GiftInbox, GiftHistory };

    // Together with the limit of 300 below, this allows six full pages: a page may start at offset
    // 250, but not at 300.
    static constexpr int GIFTS_PER_PAGE = 50;
    /// The player must answer some of these before seeing more.
    static constexpr int MAX_GIFT_INBOX_SIZE = 300;

    static void Describe(Fields<GiftInboxPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void DesignerInitialize() override;
    void StartRuntimePopulating() override;
    void OnTabChanged(int selectedIndex) override;

private:
    using Gifts = std::vector<Ref<GiftRequest>>;

    struct Page {
        Ref<TabWidgetDataHelper> tab;
        ValueDictionary contents;
        /// By gift id. A refresh writes to those that are there.
        Dictionary<int64_t, ValueDictionary> cells;
    };

    Ref<TabWidgetDataHelper> NewTab(const Page& page, const LocalizedString& title, const std::string& pageAddress,
                                    const char* listKey) const;
    void RefreshList(Tab tab, const Gifts& gifts, int total);

    void OnGiftStateUpdate();
    void RefreshInboxTab();
    void LoadMoreInbox();

    void LoadHistoryPage(int page);
    void LoadMoreHistory();
    void RefreshHistoryTab();
    void OnUserPreviewsUpdate();

    void OnLoadMore(Tab tab);
    void OnAvatarClicked(int avatarId, const Ref<GiftRequest>& gift);
    void OnAcceptAll(const Handle<SceneNode>& button);
    void Accept(const Gifts& gifts, const Handle<SceneNode>& button);

    ViewLayerPair profileMiniView;
    ViewLayerPair furnitureInfoView;
    std::string tabAddress;
    std::string giftInboxPageAddress;
    std::string giftHistoryPageAddress;
    LocalizedString maxGiftInboxTitle = "Not so fast";
    LocalizedString maxGiftInboxMessage = "You need to accept or reject some gifts before loading more.";
    LocalizedString giftInboxTitle = "Gift Inbox";
    LocalizedString giftHistoryTitle = "Gift History";
    int maxRewardBurstCount = 5;

    Page inbox;
    Page history;
    // Both lists must be declared after the pages, because members are initialized in the order of
    // their declaration and the lists take the pages' `contents`.
    AwaitedList inboxList{*this, inbox.contents};
    AwaitedList historyList{*this, history.contents};
    Ref<UserPreviewCache> userPreviews = New<UserPreviewCache>();

    Gifts sortedGiftInbox;
    Gifts displayedGifts;
    int giftInboxPagesLoaded = 1;

    // Keyed by gift id, so that a gift which arrives again, because newer answers have shifted the
    // pages, is listed once.
    Dictionary<int64_t, Ref<GiftRequest>> confirmedGifts;
    int numConfirmedGifts = 0;
    int giftHistoryPagesLoaded = 0;
    int currentTabIndex = 0;
};

} // namespace Pellory
