#pragma once

#include "foundation/localization/localized_string.h"
#include "game/common/badges/abstract_typed_badge_data_source.h"
#include "game/common/ui/awaited_list.h"
#include "game/common/ui/view_widget_populator.h"
#include "game/store/ui/product_cell_factory.h"
#include "game/story/ui/quests/story_quest_list_populator_utils.h"

namespace Pellory {

class CellList;
struct DiscordSetting;
struct StoreDisplayTab;

/// Fills the view of the shop. It has tabs, and each tab has a list of sections with products or quests.
class StoreViewPopulator final : public ViewWidgetPopulator, public IBadgeDataConsumer {
public:
    /// Returns the arguments that open the shop at the visible tab with this index. If the shop sells `productId`, it
    /// opens the tab with this product instead and scrolls to it.
    static ListRef BuildArgs(int tabIndex, const std::string& productId = {});

    /// Sorts the products of the catalogue into sections, and updates the whole view.
    void OnProductDataUpdate();
    /// Updates the tabs when the counts of their badges have changed.
    void OnDriverUpdate() override { PopulateStoreTabs(); }

    static void Describe(Fields<StoreViewPopulator>& fields);

private:
    using Utils = StoryQuestListPopulatorUtils;
    using Promo = Ref<AbstractPromoProductDetails>;

    /// The content that the shop shows below the heading of one sorting category.
    struct Section {
        std::vector<Promo> products;
        ListRef questCells;
        /// The started quest that ends first. Null if no started quest has an end.
        Ref<StoryQuestInstance> questEndingFirst;
    };

    void OnStart() override;
    void RuntimeInitialize() override;
    void RuntimeSetup(const ListRef& args) override;
    void StartRuntimePopulating() override;
    void StopRuntimePopulating() override;
    void LogViewPresent() override;

    void FetchProducts();
    void OnStoryQuestDataUpdate();
    void OnUnviewedProductUpdate(const std::vector<std::string>& added, const std::vector<std::string>& removed);
    void OnHoldingsUpdate();
    void OnNavigationHighlightChange();
    void ScrollToHighlight();
    void OnStoreTabClicked(int tabIndex);

    void PopulateStore();
    void PopulateStoreTabs();
    std::vector<int> TabsToShow() const;
    bool TabContainsProducts(int tabId) const;
    void PopulateSelectedTab();
    void PopulateCategory(const CellList& cells, int category, const Section& section);
    void PopulateProducts(const CellList& cells, const std::vector<Promo>& products);
    /// Returns the categories of all sections, in display order.
    std::vector<int> SortedCategories() const;
    Ref<StoreDisplayTab> SelectedTab() const;
    void ScrollToDeepLink();

    AwaitedList productListStatus{*this, widgetData};
    ProductCellFactory::SubCellIdentifiers singleLocalProductSubCellIdentifierMap;
    Handle<AbstractTypedBadgeDataSource> tabBadgeDataSource;
    LocalizedString defaultSortingCategoryName = "Other";
    Ref<DiscordSetting> discordSetting;

    int selectedTabIndex = 0;
    /// The index of the tab with which the view was opened. `selectedTabIndex` may be smaller until the catalogue has
    /// arrived, because fewer tabs are visible until then.
    int openingTabIndex = 0;
    /// The id of the tab that the player has tapped, or that contains the linked product. This tab stays selected when
    /// other tabs appear or disappear.
    std::optional<int> requestedTabId;
    /// The id of the product to which the list still has to scroll.
    std::string deepLinkedProductId;
    std::vector<int> displayTabIds;
    Dictionary<int, Section> sections;
    Utils::Entries activeAndAvailableQuests;
    ListRef activeAndAvailableQuestDataList;
    ObservationSet cooldownObservation;

    /// Observes the purchase cooldowns of the products in the selected tab.
    ObservationSet productCooldowns;
    /// The number that the next products get as "row_number". Counts headings, timers, rows of products, and the
    /// footers below them.
    int currentRowNumber = 0;
    Dictionary<std::string, DictionaryRef> productIdToWidgetDetailData;
    Dictionary<std::string, int> productIdToIndex;
    Dictionary<ViewHash, int> navigationLinkIndexMap;
};

} // namespace Pellory
