#include "game/store/ui/store_view_populator.h"

#include "app/metrics/shared_metrics_manager.h"
#include "engine/data/type_registry.h"
#include "engine/frame/scheduler.h"
#include "foundation/platform/platform_utility.h"
#include "game/common/scenes/background_audio_state_controller.h"
#include "game/common/timers/abstract_timer_tracker.h"
#include "game/common/ui/cell_list.h"
#include "game/common/ui/timers/timer_widget_populator.h"
#include "game/core/audio/audio_controller.h"
#include "game/core/records/discord_setting.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/inventory/model/player_balances.h"
#include "game/store/model/abstract_product_details_extension.h"
#include "game/store/model/abstract_promo_product_details_extension.h"
#include "game/store/model/catalogue/store_service.h"
#include "game/store/model/catalogue/store_store.h"
#include "game/store/ui/product_observations.h"
#include "game/story/model/quests/story_quest_extension.h"
#include "game/story/model/quests/story_quest_instance_extension.h"
#include "platform/device/url_opener.h"
#include "runtime/fields.h"
#include "runtime/sort.h"
#include "ui/navigation/navigation_controller.h"
#include "ui/navigation/navigation_link.h"
#include "ui/widgets/collections/grid_widget_event_type.h"

namespace Pellory {
namespace {

using ProductRules = AbstractProductDetailsExtension;
using QuestRules = StoryQuestInstanceExtension;

constexpr const char* openingSound = "stinger.store.open";
/// The list can only scroll to a product after the list has been laid out.
constexpr float secondsForLayout = 0.1f;

const StoryQuestStoreUtils::UIViews shopViews{UIView::STORE};

/// Returns `earliest` or `other`, whichever ends first. Ignores `other` if it has no end. `endDate` is a pointer to the
/// member with the end.
template <class T, class EndDate>
Ref<T> EarlierOf(const Ref<T>& earliest, const Ref<T>& other, EndDate endDate) {
    if (!std::invoke(endDate, *other))
        return earliest;
    return !earliest || std::invoke(endDate, *other) < std::invoke(endDate, *earliest) ? other : earliest;
}

/// Returns the timer of the product that ends first, or else of the quest. Null if no product has an end and `quest` is
/// null.
Ref<AbstractTimerTracker> SectionTimer(const std::vector<Ref<AbstractPromoProductDetails>>& products,
                                       const Ref<StoryQuestInstance>& quest) {
    Ref<AbstractPromoProductDetails> earliest;
    for (const auto& product : products)
        earliest = EarlierOf(earliest, product, &AbstractPromoProductDetails::promoEndDate);
    if (earliest)
        return ProductRules::GetTimerTracker(*earliest, TimerType::ABSTRACT_PROMO_PRODUCT);
    return quest ? QuestRules::GetTimerTracker(*quest) : nullptr;
}

void PlayShopMusic(bool isShopOpen) {
    if (BackgroundAudioStateController* music = BackgroundAudioStateController::TryInstance())
        music->SetInStore(isShopOpen);
}

} // namespace

ListRef StoreViewPopulator::BuildArgs(int tabIndex, const std::string& productId) {
    return {tabIndex, productId.empty() ? Value() : Value(productId)};
}

void StoreViewPopulator::OnStart() {
    ViewWidgetPopulator::OnStart();
    if (tabBadgeDataSource)
        tabBadgeDataSource->OnBadgeStart();
}

void StoreViewPopulator::RuntimeInitialize() {
    AddCallback("on_store_tab_clicked", &StoreViewPopulator::OnStoreTabClicked);
    AddCallback("on_discord_clicked", [this] { UrlOpener::Open(discordSetting->inviteUrl); });
    AddCallback("on_story_quest_start", &Utils::OnStartQuest);
    AddCallback("on_story_quest_detail", &Utils::OnQuestDetail);
    GetViewController()->AddWillTransitionEventListener({this, [](TransitionType transition) {
                                                             // Change the music back as soon as the view begins to
                                                             // close. After it has closed, the shop may already be open
                                                             // again.
                                                             if (!IsShowTransition(transition))
                                                                 PlayShopMusic(/*isShopOpen=*/false);
                                                         }});
    GetViewController()->AddDidTransitionEventListener({this, [](TransitionType transition) {
                                                            if (transition == TransitionType::Present)
                                                                AudioController::Play(openingSound);
                                                        }});
}

void StoreViewPopulator::RuntimeSetup(const ListRef& args) {
    ReadArguments(args, Optional(openingTabIndex), Optional(deepLinkedProductId));
    requestedTabId.reset();
    if (tabBadgeDataSource)
        tabBadgeDataSource->SetBadgeConsumer(Handle<StoreViewPopulator>(this));
}

void StoreViewPopulator::StartRuntimePopulating() {
    using Self = StoreViewPopulator;
    widgetData["cooldown_timer"] = TimerWidgetPopulator::PopulateWidgetData(nullptr);
    widgetData["navigation_link_params"] = DictionaryRef();
    FetchProducts();
    if (tabBadgeDataSource)
        tabBadgeDataSource->StartObserving();
    StoreStore& store = StoreStore::Instance();
    // As long as `promotionsQueued` is set, the list says that more promotions are on their way.
    CallNowAndOnChange(&Self::OnProductDataUpdate, store.localStoreProductDetails, store.sortingCategories,
                       store.iapProductDetails, store.nativeProducts, store.promotionsQueued);
    observations.ObserveDiff(store.seenProducts.unviewedPurchasableProducts, {this, &Self::OnUnviewedProductUpdate});
    observations.ObserveDiff(store.seenProducts.unviewedIapPurchasableProducts, {this, &Self::OnUnviewedProductUpdate});
    observations.Observe(PlayerBalances, {this, &Self::OnHoldingsUpdate});
    if (NavigationController* navigation = NavigationController::TryInstance())
        observations.Observe(navigation->navigationHighlightObservable, {this, &Self::OnNavigationHighlightChange});
    PlayShopMusic(/*isShopOpen=*/true);
    // Calls `OnStoryQuestDataUpdate` immediately, which fills `activeAndAvailableQuests`.
    Utils::StartRuntimePopulating(observations, {this, &Self::OnStoryQuestDataUpdate});
    Utils::MarkStoryQuestsAsViewed(activeAndAvailableQuests);
}

void StoreViewPopulator::FetchProducts() {
    const auto call = productListStatus.TrackCall(/*repeatAfterFailure=*/{this, &StoreViewPopulator::FetchProducts});
    StoreService::Refresh({this, [this, call] {
                               call.End(StoreStore::Instance().hasCatalogue);
                               PopulateSelectedTab();
                           }});
}

/// Marks all products as seen when the shop is hidden, and saves this on the device.
void StoreViewPopulator::StopRuntimePopulating() {
    if (tabBadgeDataSource)
        tabBadgeDataSource->StopObserving();
    cooldownObservation.Clear();
    productCooldowns.Clear();
    StoreStore::Instance().seenProducts.MarkAllPurchasableProductsAsViewed();
    // This also saves the marks.
    StoreStore::Instance().seenProducts.TrimLastSeenDict();
}

void StoreViewPopulator::LogViewPresent() {
    const Ref<StoreDisplayTab> tab = SelectedTab();
    SharedMetricsManager::LogScreen(GetViewController()->viewAddress + "/" + (tab ? tab->tabName : ""));
}

void StoreViewPopulator::OnProductDataUpdate() {
    // Keeps the sections themselves, because they also contain the quests of the shop.
    for (auto& [category, section] : sections)
        section.products.clear();
    std::vector<Promo> products = StoreStore::Instance().SellableProducts();
    std::erase_if(products, [](const Promo& product) { return !ProductRules::ShouldShowProduct(*product); });
    SortBy(products, [](const Promo& product) { return std::pair(product->sortingCategory, product->sortingIndex); });
    for (const Promo& product : products)
        sections[product->sortingCategory].products.push_back(product);
    PopulateStore();
}

void StoreViewPopulator::OnStoryQuestDataUpdate() {
    // Observes the prerequisites again, because the quests may have changed.
    const ObserverCallback<> refresh{this, &StoreViewPopulator::OnStoryQuestDataUpdate};
    Utils::ObserveStoryQuestRequirements(refresh);
    Utils::ObserveEarliestCooldown(cooldownObservation, shopViews, refresh);
    activeAndAvailableQuests =
        Utils::GetActiveAndAvailableQuests(shopViews, /*tabId=*/{}, /*putCumulativeDailyOnTop=*/false);
    Utils::RefreshActiveAndAvailableQuestData(activeAndAvailableQuests, activeAndAvailableQuestDataList);
    for (auto& [category, section] : sections) {
        section.questCells = ListRef();
        section.questEndingFirst = nullptr;
    }
    for (size_t index = 0; index < activeAndAvailableQuests.size(); ++index) {
        const Ref<StoryQuestInstance> instance = activeAndAvailableQuests[index].As<StoryQuestInstance>();
        const Ref<StoryQuest> quest = activeAndAvailableQuests[index].As<StoryQuest>();
        // For quests in the shop, `uiViewId` is the id of their category.
        const std::optional<int> category = instance ? QuestRules::GetCurrentStageUIViewId(*instance)
                                                     : StoryQuestExtension::GetStartingStageUIViewId(*quest);
        if (!category)
            continue;
        Section& section = sections[*category];
        section.questCells.Add(activeAndAvailableQuestDataList[static_cast<int>(index)]);
        if (instance)
            section.questEndingFirst =
                EarlierOf(section.questEndingFirst, instance, &StoryQuestInstance::maximumEndDate);
    }
    PopulateStore();
}

void StoreViewPopulator::PopulateStore() {
    // Begin with the opening tab, until the player or a link has requested a tab.
    if (!requestedTabId)
        selectedTabIndex = openingTabIndex;
    const int linkedTabId = StoreService::GetTabContainingProduct(deepLinkedProductId);
    const bool isLinkedTabShown = std::ranges::count(TabsToShow(), linkedTabId) > 0;
    if (isLinkedTabShown)
        requestedTabId = linkedTabId;
    // Also selects the requested tab if it is shown.
    PopulateStoreTabs();
    PopulateSelectedTab();
    ScrollToDeepLink();
}

void StoreViewPopulator::ScrollToDeepLink() {
    const bool isListed = productIdToIndex.Contains(deepLinkedProductId);
    // Keep `deepLinkedProductId` while the catalogue is being fetched, because the product may still arrive.
    if (!isListed && StoreStore::Instance().isRefreshing)
        return;
    const std::string productId = std::exchange(deepLinkedProductId, {});
    if (!isListed)
        return;
    const auto scroll = [this, productId] {
        if (const int* index = productIdToIndex.Find(productId))
            EmitWidgetEvent(GridWidgetEventType::SCROLL_TO_INDEX, {*index});
        SetDirty();
    };
    Scheduler::After(secondsForLayout, {this, scroll});
}

std::vector<int> StoreViewPopulator::TabsToShow() const {
    std::vector<int> allTabs, activeTabs, shownTabs;
    for (const auto& [id, tab] : TechTreeStore::Tables().storeDisplayTabs) {
        allTabs.push_back(id);
        if (!tab->active)
            continue;
        activeTabs.push_back(id);
        // TestFlight builds also show empty tabs, which contain a link to the community website.
        if (TestFlight::IsTestFlight() || TabContainsProducts(id))
            shownTabs.push_back(id);
    }
    std::ranges::sort(shownTabs);
    if (!shownTabs.empty() || allTabs.empty())
        return shownTabs;
    // Shows at least one tab if the tables contain any, even if it is empty.
    return {std::ranges::min(activeTabs.empty() ? allTabs : activeTabs)};
}

bool StoreViewPopulator::TabContainsProducts(int tabId) const {
    return std::ranges::any_of(StoreService::SortingCategoriesByTab().Get(tabId), [&](int category) {
        const Section* section = sections.Find(category);
        return section && (!section->products.empty() || !section->questCells.IsEmpty());
    });
}

void StoreViewPopulator::PopulateStoreTabs() {
    displayTabIds = TabsToShow();
    const auto requestedTab = std::ranges::find(displayTabIds, requestedTabId);
    if (requestedTab != displayTabIds.end())
        selectedTabIndex = static_cast<int>(requestedTab - displayTabIds.begin());
    selectedTabIndex = std::clamp(selectedTabIndex, 0, std::max(0, static_cast<int>(displayTabIds.size()) - 1));
    const ListRef storeTabs;
    for (const int tabId : displayTabIds) {
        const std::string& name = TechTreeStore::Tables().storeDisplayTabs[tabId]->tabName;
        const int index = storeTabs.Count();
        const DictionaryRef tab{{"tab_name", name},
                                {"selected", index == selectedTabIndex},
                                {"store_tab_active", index == selectedTabIndex},
                                // The arguments of the callback "on_store_tab_clicked".
                                {"store_tab_index", ListRef{index}},
                                {"navigation_link_params", DictionaryRef{{"tab_name", name}}}};
        const int newProductCount = tabBadgeDataSource ? tabBadgeDataSource->GetTypedCount(/*type=*/tabId) : 0;
        tab["badge_number"] = newProductCount;
        tab["badge_text"] = std::to_string(newProductCount);
        storeTabs.Add(tab);
    }
    widgetData["store_tabs"] = storeTabs;
    SetDirty();
}

Ref<StoreDisplayTab> StoreViewPopulator::SelectedTab() const {
    return displayTabIds.empty() ? nullptr
                                 : TechTreeStore::Tables().storeDisplayTabs[displayTabIds.at(selectedTabIndex)];
}

std::vector<int> StoreViewPopulator::SortedCategories() const {
    std::vector<int> categories = sections.Keys();
    SortBy(categories, [](int id) {
        const Ref<StoreSortingCategory> category = StoreService::GetCategoryInfo(id);
        const bool isLast = !category;
        return std::pair(isLast, category ? category->sortRank : 0);
    });
    return categories;
}

void StoreViewPopulator::PopulateSelectedTab() {
    productCooldowns.Clear();
    productIdToWidgetDetailData.Clear();
    productIdToIndex.Clear();
    navigationLinkIndexMap.Clear();
    currentRowNumber = 0;
    // The widget data shares this list, so it also receives the cells that are added below.
    const CellList cells;
    widgetData["detail"] = cells;
    SetDirty();
    const Ref<StoreDisplayTab> tab = SelectedTab();
    if (!tab)
        return;
    widgetData["store_tab_ui_trigger_name"] = "StoreView-" + tab->tabName;
    if (const Value image = tab->style.Get("displayed_asset"); !image.IsNull())
        cells.Add("store_header_image", {{"header_image", image}});
    if (StoreService::PromotionsQueued())
        cells.Add("section_loading_promos");

    const int entriesAbove = cells.Count();
    const HashSet<int> categoriesOfTab = StoreService::SortingCategoriesByTab().Get(displayTabIds[selectedTabIndex]);
    for (const int category : SortedCategories()) {
        if (categoriesOfTab.Contains(category))
            PopulateCategory(cells, category, sections.At(category));
    }
    const bool hasNoSections = cells.Count() == entriesAbove;
    if (hasNoSections)
        cells.Add(TestFlight::IsTestFlight() ? "section_discord" : "section_empty_store");
    // In place of an empty list, the view shows that the products are still loading or have failed to load. With a
    // catalogue, the cell above is enough. In TestFlight builds, this cell has a link to the community website.
    productListStatus.SetIsEmpty(hasNoSections && !StoreStore::Instance().hasCatalogue);
}

void StoreViewPopulator::PopulateCategory(const CellList& cells, int category, const Section& section) {
    if (section.products.empty() && section.questCells.IsEmpty())
        return;
    const Ref<StoreSortingCategory> info = StoreService::GetCategoryInfo(category);
    const std::string description = info ? info->categoryDescription : "";
    cells.Add("section_header", {{"section_title", info ? info->categoryName : std::string(defaultSortingCategoryName)},
                                 {"section_description", description},
                                 {"enable_section_description", !description.empty()}});
    ++currentRowNumber;
    if (const Ref<AbstractTimerTracker> tracker = SectionTimer(section.products, section.questEndingFirst)) {
        cells.Add("section_timer", {{"timer", TimerWidgetPopulator::PopulateWidgetData(tracker)}});
        ++currentRowNumber;
    }
    // A section with products doesn't show its quests.
    if (section.products.empty())
        cells.AddAll("product_row_store_quest", section.questCells);
    else
        PopulateProducts(cells, section.products);
    cells.Add("section_footer");
}

void StoreViewPopulator::PopulateProducts(const CellList& cells, const std::vector<Promo>& products) {
    const ListRef productCells;
    for (const Promo& product : products) {
        const DictionaryRef cell = ProductCellFactory::PopulateProduct(
            *product, /*templatesForSingleReward=*/singleLocalProductSubCellIdentifierMap, currentRowNumber);
        const int index = cells.Count() + productCells.Count();
        productCells.Add(cell);
        if (AbstractPromoProductDetailsExtension::IsInCooldown(*product))
            productCooldowns.Observe(ProductObservations::CooldownTimerOf(*product),
                                     {this, &StoreViewPopulator::PopulateSelectedTab});
        productIdToWidgetDetailData.Set(product->productId, cell);
        productIdToIndex.Set(product->productId, index);
        if (const Value linkId = cell.Get("navigation_link_id"); !linkId.IsNull())
            navigationLinkIndexMap.Set(linkId.As<ViewHash>(), index);
    }
    const int rowCount = ProductCellFactory::LayOutRows(products, productCells);
    // The footer below the products counts as a row, too.
    currentRowNumber += rowCount + 1;
    cells.AddAll(productCells);
}

void StoreViewPopulator::OnUnviewedProductUpdate(const std::vector<std::string>& added,
                                                 const std::vector<std::string>& removed) {
    for (const std::vector<std::string>* changed : {&removed, &added}) {
        for (const std::string& productId : *changed) {
            const DictionaryRef* cell = productIdToWidgetDetailData.Find(productId);
            const auto product =
                StoreStore::Instance().allProductDetailsCache.Get(productId).As<AbstractPromoProductDetails>();
            if (cell && product)
                cell->Set("show_badge", ProductCellFactory::ShowsBadge(*product));
        }
    }
    SetDirty();
}

void StoreViewPopulator::OnHoldingsUpdate() {
    for (const auto& [productId, cell] : productIdToWidgetDetailData) {
        const Ref<LocalStoreProductDetails> product = StoreStore::Instance().localStoreProductDetails.Get(productId);
        // Null if the product wasn't in the catalogue when its cell was made.
        const Value couldBuy = cell.Get("can_buy");
        if (!product || couldBuy.IsNull())
            continue;
        ProductCellFactory::PopulateCanBuy(cell, *product);
        if (cell.Get("can_buy") != couldBuy)
            SetDirty();
    }
}

void StoreViewPopulator::OnNavigationHighlightChange() {
    // Wait for the next frame before scrolling. When the list reuses a cell for another product, the cell's
    // `NavigationLink` still has the id of the old product in this frame.
    const Callback<> follow{this, &StoreViewPopulator::ScrollToHighlight};
    if (!Scheduler::IsScheduled(follow))
        Scheduler::After(0, follow);
}

void StoreViewPopulator::ScrollToHighlight() {
    const Handle<NavigationLink>& link = NavigationController::Instance().CurrentNavigationLink();
    if (const int* index = link ? navigationLinkIndexMap.Find(link->linkId) : nullptr) {
        EmitWidgetEvent(GridWidgetEventType::SCROLL_TO_INDEX, {*index});
        SetDirty();
    }
}

void StoreViewPopulator::OnStoreTabClicked(int tabIndex) {
    const int previousTabIndex = std::exchange(selectedTabIndex, tabIndex);
    if (tabIndex == previousTabIndex)
        return;
    // Throws if the tapped tab has just disappeared. At the next tap, `previousTabIndex` can then be out of range.
    requestedTabId = displayTabIds.at(tabIndex);
    deepLinkedProductId.clear();
    if (previousTabIndex < std::ssize(displayTabIds))
        StoreService::ClearBadges(displayTabIds[previousTabIndex]);
    PopulateStoreTabs();
    PopulateSelectedTab();
    EmitWidgetEvent(GridWidgetEventType::SCROLL_TO_TOP);
    LogViewPresent();
}

void StoreViewPopulator::Describe(Fields<StoreViewPopulator>& fields) {
    using Self = StoreViewPopulator;
    fields.Inherit<ViewWidgetPopulator>()
        .Add("singleLocalProductSubCells", &Self::singleLocalProductSubCellIdentifierMap)
        .Add("tabBadgeDataSource", &Self::tabBadgeDataSource)
        .Add("defaultSortingCategoryName", &Self::defaultSortingCategoryName)
        .Add("discordSetting", &Self::discordSetting);
}

const Registration storeViewPopulator([](TypeRegistry& types) { types.Add<StoreViewPopulator>(); });

} // namespace Pellory
