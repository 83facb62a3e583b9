/*
 * Maps the tabs of the shop and the sections within them, and orders the sections. Both records
 * have a "display_tab" key, which links a section to its tab.
 */
#include "game/store/records/store_layout.h"

#include "runtime/fields.h"
#include "runtime/sort.h"

namespace Pellory {

void StoreDisplayTab::Describe(Fields<StoreDisplayTab>& fields) {
    fields.Add("display_tab", &StoreDisplayTab::displayTab)
        .Add("tab_name", &StoreDisplayTab::tabName)
        .Add("active", &StoreDisplayTab::active)
        .Add("style", &StoreDisplayTab::style);
}

int StoreSortingCategory::CompareTo(const Ref<StoreSortingCategory>& other) const {
    // The -1 puts this category before a null one. Otherwise only the ranks count: rank 2 comes
    // before rank 5, and two categories of rank 3 tie even if their `sortingCategory` differs.
    return other ? Compare(sortRank, other->sortRank) : -1;
}

void StoreSortingCategory::Describe(Fields<StoreSortingCategory>& fields) {
    fields.Add("sorting_category", &StoreSortingCategory::sortingCategory)
        .Add("display_tab", &StoreSortingCategory::displayTab)
        .Add("sort_rank", &StoreSortingCategory::sortRank)
        .Add("display_type", &StoreSortingCategory::displayType)
        .Add("category_name", &StoreSortingCategory::categoryName)
        .Add("category_description", &StoreSortingCategory::categoryDescription)
        .Add("category_type", &StoreSortingCategory::categoryType)
        .Add("banner_asset", &StoreSortingCategory::bannerAsset)
        .Add("title_top_color", &StoreSortingCategory::titleTopColor)
        .Add("title_bottom_color", &StoreSortingCategory::titleBottomColor);
}

} // namespace Pellory
