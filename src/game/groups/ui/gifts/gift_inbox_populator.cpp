#include "engine/data/type_registry.h"
#include "foundation/localization/localized_string.h"
#include "game/common/player_facing_errors.h"
#include "game/common/records/reward.h"
#include "game/common/rewards/reward_service.h"
#include "game/common/ui/alert_popup_controller.h"
#include "game/common/ui/awaited_list.h"
#include "game/common/ui/rewards/reward_burst_controller.h"
#include "game/common/ui/tab_metrics_view_populator.h"
#include "game/common/ui/user_preview_cache.h"
#include "game/common/ui/widgets/tab_widget_data_helper.h"
#include "game/core/records/user_preview.h"
#include "game/groups/model/gift_api.h"
#include "game/groups/model/gift_state_store.h"
#include "game/groups/records/gift_request.h"
#include "game/groups/ui/gifts/gift_widget_data_factory.h"
#include "game/profile/ui/profile_mini_populator.h"
#include "net/remote_callbacks.h"
#include "runtime/fields.h"
#include "runtime/sort.h"
#include "ui/views/view_layer_pair.h"
#include "ui/views/view_manager.h"

namespace Pellory {
namespace {

/// Shows the gifts that the player can accept or reject, and, on a second tab, those that they have accepted or
/// rejected. The client requests both lists in pages.
class GiftInboxPopulator final : public TabMetricsViewPopulator {
public:
    enum class Tab { GiftInbox, GiftHistory };

    static constexpr int GIFTS_PER_PAGE = 50;
    /// The highest number of pending gifts that the list can show. To see more, the player must accept or reject some
    /// of them.
    static constexpr int MAX_GIFT_INBOX_SIZE = 300;

    static void Describe(Fields<GiftInboxPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void DesignerInitialize() override;
    void StartRuntimePopulating() override;
    void OnTabChanged(int selectedIndex) override;

private:
    using Gifts = std::vector<Ref<GiftRequest>>;

    /// The state of one tab.
    struct TabState {
        explicit TabState(GiftInboxPopulator& populator) : listStatus(populator, contents) {}

        Ref<TabWidgetDataHelper> tabHelper;
        DictionaryRef contents;
        /// Maps gift ids to the widget data of their cells, which is reused when the list is refreshed.
        Dictionary<int64_t, DictionaryRef> cells;
        AwaitedList listStatus;
    };

    Ref<TabWidgetDataHelper> NewTab(const TabState& state, const LocalizedString& title, const std::string& pageAddress,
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
    /// The title and the text of the message about `MAX_GIFT_INBOX_SIZE`.
    LocalizedString maxGiftInboxTitle = "Not so fast";
    LocalizedString maxGiftInboxMessage = "You need to accept or reject some gifts before loading more.";
    LocalizedString giftInboxTitle = "Gift Inbox";
    LocalizedString giftHistoryTitle = "Gift History";
    /// How many rewards the animation after accepting gifts shows at most.
    int maxRewardBurstCount = 5;

    TabState inbox{*this};
    TabState history{*this};
    Ref<UserPreviewCache> previewCache = New<UserPreviewCache>();

    Gifts sortedGiftInbox;
    Gifts displayedGifts;
    int shownInboxPageCount = 1;

    Dictionary<int64_t, Ref<GiftRequest>> historyGifts;
    int historyGiftCountOnServer = 0;
    int giftHistoryPagesLoaded = 0;
    int currentTabIndex = 0;
};

/// Sorts the gifts by date, the newest first.
void SortByDate(std::vector<Ref<GiftRequest>>& gifts, const std::function<int64_t(const GiftRequest&)>& date) {
    Sort(gifts, [&](const Ref<GiftRequest>& a, const Ref<GiftRequest>& b) {
        return Compare(std::pair(date(*b), a->giftId), std::pair(date(*a), b->giftId));
    });
}

} // namespace

void GiftInboxPopulator::Describe(Fields<GiftInboxPopulator>& fields) {
    using Self = GiftInboxPopulator;
    fields.Inherit<TabMetricsViewPopulator>()
        .Add("profileMiniView", &Self::profileMiniView)
        .Add("furnitureInfoView", &Self::furnitureInfoView)
        .Add("tabAddress", &Self::tabAddress)
        .Add("giftInboxPageAddress", &Self::giftInboxPageAddress)
        .Add("giftHistoryPageAddress", &Self::giftHistoryPageAddress)
        .Add("maxGiftInboxTitle", &Self::maxGiftInboxTitle)
        .Add("maxGiftInboxMessage", &Self::maxGiftInboxMessage)
        .Add("giftInboxTitle", &Self::giftInboxTitle)
        .Add("giftHistoryTitle", &Self::giftHistoryTitle)
        .Add("maxRewardBurstCount", &Self::maxRewardBurstCount);
}

void GiftInboxPopulator::RuntimeInitialize() {
    using Self = GiftInboxPopulator;
    TabMetricsViewPopulator::RuntimeInitialize();
    AddCallback("on_load_more", &Self::OnLoadMore);
    AddCallback("on_avatar_clicked", &Self::OnAvatarClicked);
    AddCallback("on_item_detail",
                [this](const ListRef& args) { ViewManager::Instance().PresentView(furnitureInfoView, args); });
    AddCallback("on_accept",
                [this](const Ref<GiftRequest>& gift, const Handle<SceneNode>& button) { Accept({gift}, button); });
    AddCallback("on_accept_all", &Self::OnAcceptAll);
    AddCallback("on_reject", [](const Ref<GiftRequest>& gift) {
        GiftAPI::RejectGift(gift->giftId, /*success=*/{}, GetPlayerFacingFailureCallback(), /*retry=*/true);
    });

    inbox.tabHelper = NewTab(inbox, giftInboxTitle, giftInboxPageAddress, "gift_list");
    history.tabHelper = NewTab(history, giftHistoryTitle, giftHistoryPageAddress, "gift_history");
    const ListRef tabs{inbox.tabHelper->GetWidgetData(), history.tabHelper->GetWidgetData()};
    SetTabs(tabs);
}

void GiftInboxPopulator::DesignerInitialize() {
    TabMetricsViewPopulator::DesignerInitialize();
    AddCallback("on_avatar_clicked", [this] { ViewManager::Instance().PresentView(profileMiniView); });
}

Ref<TabWidgetDataHelper> GiftInboxPopulator::NewTab(const TabState& state, const LocalizedString& title,
                                                    const std::string& pageAddress, const char* listKey) const {
    return New<TabWidgetDataHelper>(title, TabOptions{.pageAddress = pageAddress,
                                                      .tabAddress = tabAddress,
                                                      .listKey = listKey,
                                                      .badgeKey = "amount",
                                                      .contents = state.contents});
}

void GiftInboxPopulator::StartRuntimePopulating() {
    GiftStateStore& store = GiftStateStore::Instance();
    CallNowAndOnChange(&GiftInboxPopulator::OnGiftStateUpdate, store.pendingGifts, store.numPendingGifts);
    observations.Observe(previewCache->userPreviews, {this, &GiftInboxPopulator::OnUserPreviewsUpdate});
}

void GiftInboxPopulator::RefreshList(Tab tab, const Gifts& gifts, int total) {
    TabState& state = tab == Tab::GiftInbox ? inbox : history;
    std::vector<int> senders;
    state.tabHelper->ClearContentList();
    for (const Ref<GiftRequest>& gift : gifts) {
        const DictionaryRef cell = state.cells[gift->giftId]; // Creates the cell if there is none yet.
        GiftWidgetDataFactory::PopulateBaseGiftWidgetData(cell, gift);
        GiftWidgetDataFactory::PopulateEquipmentGiftWidgetData(cell, gift);
        GiftWidgetDataFactory::PopulateSender(cell, gift, previewCache->userPreviews.Get(gift->userId));
        if (tab == Tab::GiftInbox)
            cell["on_accept_params"] = cell["on_reject_params"] = ListRef{gift};
        state.tabHelper->AddContentListItem(cell);
        senders.push_back(gift->userId);
    }
    // Adds a cell that loads more gifts, if the server has more. For the history, this depends on how many gifts the
    // client has requested, and not on how many it has received: the server may leave out some gifts of a page.
    const auto countSoFar = tab == Tab::GiftInbox ? std::ssize(gifts) : giftHistoryPagesLoaded * GIFTS_PER_PAGE;
    if (countSoFar < total)
        state.tabHelper->AddContentListItem(
            DictionaryRef{{"cell_identifier", "load_more"}, {"load_more_params", ListRef{tab}}});
    state.tabHelper->SetTabBadgeCount(total);
    state.contents["has_no_gift"] = total == 0;
    state.listStatus.SetIsEmpty(total == 0);
    previewCache->FetchOtherUsersIfNeeded(senders);
}

void GiftInboxPopulator::OnGiftStateUpdate() {
    const GiftStateStore& store = GiftStateStore::Instance();
    sortedGiftInbox = store.pendingGifts.Values();
    SortByDate(sortedGiftInbox, [](const GiftRequest& gift) { return gift.requestDate; });
    RefreshInboxTab();
    // `numPendingGifts` is the number of pending gifts on the server. The client may not have received them yet.
    if (sortedGiftInbox.empty() && store.numPendingGifts > 0)
        LoadMoreInbox();
}

void GiftInboxPopulator::RefreshInboxTab() {
    displayedGifts = sortedGiftInbox;
    if (std::ssize(displayedGifts) > shownInboxPageCount * GIFTS_PER_PAGE)
        displayedGifts.resize(static_cast<size_t>(shownInboxPageCount) * GIFTS_PER_PAGE);
    RefreshList(Tab::GiftInbox, displayedGifts, GiftStateStore::Instance().numPendingGifts);
    inbox.contents["gift_amount_number"] = displayedGifts.size();
    // The callback needs no arguments besides the button.
    inbox.contents["accept_all_params"] = ListRef();
}

/// Shows more gifts, beginning with the first page that isn't full. A loaded page is no longer full if the player has
/// accepted or rejected gifts on it.
void GiftInboxPopulator::LoadMoreInbox() {
    if (inbox.listStatus.IsUnderWay())
        return;
    const auto loadedCount = static_cast<int>(sortedGiftInbox.size());
    const int shownFullPages = std::min(shownInboxPageCount, loadedCount / GIFTS_PER_PAGE);
    const int offset = shownFullPages * GIFTS_PER_PAGE;
    if (offset >= MAX_GIFT_INBOX_SIZE)
        return AlertPopupController::Instance().Show(maxGiftInboxTitle, maxGiftInboxMessage,
                                                     LocalizedString("Continue"));
    const bool hasGiftsBeyondNextPage = loadedCount > offset + GIFTS_PER_PAGE;
    if (hasGiftsBeyondNextPage) {
        shownInboxPageCount = shownFullPages + 1;
        return RefreshInboxTab();
    }
    const auto onSuccess = [this, shownFullPages](const Value&) {
        shownInboxPageCount = shownFullPages + 1;
        // `OnGiftStateUpdate` receives the gifts from the store. Don't call it here: if the list is still empty, it
        // could request the page again, and so on without end.
        RefreshInboxTab();
    };
    // Lets an empty list show that it is loading.
    if (sortedGiftInbox.empty())
        inbox.listStatus.Reset();
    const auto call =
        inbox.listStatus.TrackCallWithAlertIfFilled(/*repeatAfterFailure=*/{this, &GiftInboxPopulator::LoadMoreInbox});
    GiftAPI::GetPendingGifts(offset, GIFTS_PER_PAGE, {this, call.OnSuccess(onSuccess)}, {this, call.OnFailure()},
                             /*retry=*/true);
}

void GiftInboxPopulator::OnTabChanged(int selectedIndex) {
    TabMetricsViewPopulator::OnTabChanged(selectedIndex);
    const int previousIndex = std::exchange(currentTabIndex, selectedIndex);
    if (selectedIndex == previousIndex || selectedIndex != int(Tab::GiftHistory))
        return;
    giftHistoryPagesLoaded = 0;
    historyGiftCountOnServer = 0;
    historyGifts.Clear();
    history.listStatus.Reset();
    LoadHistoryPage(/*page=*/0);
}

void GiftInboxPopulator::LoadMoreHistory() {
    if (giftHistoryPagesLoaded * GIFTS_PER_PAGE < historyGiftCountOnServer)
        LoadHistoryPage(giftHistoryPagesLoaded);
}

void GiftInboxPopulator::LoadHistoryPage(int page) {
    const auto onSuccess = [this, page](const Ref<GiftHistoryPacket>& packet) {
        giftHistoryPagesLoaded = page + 1;
        historyGiftCountOnServer = packet->numConfirmedGifts;
        for (const auto& [giftId, gift] : packet->confirmedGifts) {
            if (gift)
                historyGifts.Set(giftId, gift);
        }
        RefreshHistoryTab();
    };
    // If the tab already lists gifts, a failure is shown in a message box.
    const auto call = history.listStatus.TrackCallWithAlertIfFilled(
        /*repeatAfterFailure=*/{this, [this, page] { LoadHistoryPage(page); }});
    GiftAPI::GetGiftHistory(page * GIFTS_PER_PAGE, GIFTS_PER_PAGE, {this, call.OnSuccess(onSuccess)},
                            {this, call.OnFailure()},
                            /*retry=*/true);
}

void GiftInboxPopulator::RefreshHistoryTab() {
    Gifts sortedHistory = historyGifts.Values();
    SortByDate(sortedHistory, [](const GiftRequest& gift) { return gift.confirmDate.value_or(gift.requestDate); });
    RefreshList(Tab::GiftHistory, sortedHistory, historyGiftCountOnServer);
}

void GiftInboxPopulator::OnUserPreviewsUpdate() {
    RefreshInboxTab();
    if (giftHistoryPagesLoaded > 0)
        RefreshHistoryTab();
}

void GiftInboxPopulator::OnLoadMore(Tab tab) {
    if (tab == Tab::GiftHistory)
        LoadMoreHistory();
    else
        LoadMoreInbox();
}

void GiftInboxPopulator::OnAvatarClicked(int /*avatarId*/, const Ref<GiftRequest>& gift) {
    if (gift)
        ViewManager::Instance().PresentView(profileMiniView, ProfileMiniPopulator::BuildArgs(gift->userId));
}

void GiftInboxPopulator::OnAcceptAll(const Handle<SceneNode>& button) {
    if (!displayedGifts.empty())
        Accept(displayedGifts, button);
}

void GiftInboxPopulator::Accept(const Gifts& gifts, const Handle<SceneNode>& button) {
    std::vector<int64_t> giftIds;
    std::vector<Ref<Reward>> rewards;
    for (const Ref<GiftRequest>& gift : gifts) {
        giftIds.push_back(gift->giftId);
        if (GiftWidgetDataFactory::HasKnownReward(*gift))
            rewards.push_back(GiftRequestExtension::ToReward(*gift));
    }
    rewards = RewardService::MergeRewards(rewards);
    if (std::ssize(rewards) > maxRewardBurstCount)
        rewards.resize(static_cast<size_t>(maxRewardBurstCount));
    // Starts the animation of the received rewards at the button that the player has tapped.
    const auto onSuccess = [rewards, button](const Value&) {
        BurstRewardRevealUtility::RevealRewards(rewards, button);
    };
    GiftAPI::AcceptGifts(giftIds, onSuccess, GetPlayerFacingFailureCallback(), /*retry=*/true);
}

const Registration giftInboxPopulator([](TypeRegistry& types) { types.Add<GiftInboxPopulator>(); });

} // namespace Pellory
