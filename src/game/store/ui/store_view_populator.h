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

/// The store: tabs, each with a list of sections that hold products, or quests that are told in the store.
class StoreViewPopulator final : public ViewWidgetPopulator, public IBadgeDataConsumer {
public:
    /// Opens the tab at that place among those shown, or the one that has the product, which is scrolled into view.
    static ValueList BuildArgs(int tabIndex, const std::string& productId = {});

    /// Gathers the products, and shows everything anew.
    void OnProductDataUpdate();
    /// The badge counts have changed.
    void OnDriverUpdate() override { PopulateStoreTabs(); }

    static void Describe(Fields<StoreViewPopulator>& fields);

private:
    using Utils = StoryQuestListPopulatorUtils;
    using Promo = Ref<AbstractPromoProductDetails>;

    /// What a sorting category shows beneath its heading.
    struct Section {
        std::vector<Promo> products;
        ValueList questCells;
        /// Of the quests that are under way, the one that ends first.
        Ref<StoryQuestInstance> earliestQuest;
    };

    void OnStart() override;
    void RuntimeInitialize() override;
    void RuntimeSetup(const ValueList& args) override;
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
    void PopulateDetail();
    void PopulateCategory(const CellList& cells, int category, const Section& section);
    void PopulateProducts(const CellList& cells, const std::vector<Promo>& products);
    /// The categories that have anything to show, in the order of their sections.
    std::vector<int> Categories() const;
    Ref<StoreDisplayTab> SelectedTab() const;
    void ScrollToDeepLink();

    AwaitedList list{*this, widgetData};
    ProductCellFactory::SubCellIdentifiers singleLocalProductSubCellIdentifierMap;
    Handle<AbstractTypedBadgeDataSource> tabBadgeDataSource;
    LocalizedString defaultSortingCategoryName = "Other";
    Ref<DiscordSetting> discordSetting;

    int selectedTabIndex = 0;
    /// Where the player was led to. There may be too few tabs for it until the catalogue has come.
    int openingTabIndex = 0;
    /// The one that the player tapped, or that a link led to. It stays selected when others come or go.
    std::optional<int> chosenTab;
    /// Until it has been scrolled to.
    std::string deepLinkedProductId;
    std::vector<int> displayTabs;
    Dictionary<int, Section> sections;
    Utils::Entries activeAndAvailableQuests;
    ValueList activeAndAvailableQuestDataList;
    ObservationSet cooldownObservation;

    /// Of the tab that is shown.
    ObservationSet productCooldowns;
    /// The headings, timers and rows of products so far, and one more for each section of these.
    int currentRowNumber = 0;
    Dictionary<std::string, ValueDictionary> productIdToWidgetDetailData;
    Dictionary<std::string, int> productIdToIndex;
    Dictionary<ViewHash, int> navigationLinkIndexMap;
};

} // namespace Pellory
