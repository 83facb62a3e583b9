#pragma once

#include "runtime/fields_fwd.h"
#include "runtime/value.h"

namespace Pellory {

struct StoreDisplayTab : SharedRecord {
    int displayTab = 0;
    std::string tabName;
    bool active = false;
    SharedDictionary style;

    static void Describe(Fields<StoreDisplayTab>& fields);
};

enum class StoreProductDisplayType { GRID_STOREPRODUCT, LIST_STOREPRODUCT, LIST_CITYQUEST };

/// A section of a tab in the shop, with a heading. A product belongs to the section with the same `sortingCategory`.
struct StoreSortingCategory : Object {
    enum class CategoryType { BASIC = 0, LIMITED = 100, INDIVIDUAL = 200, NONE = 9999999 };

    int sortingCategory = 0;
    int displayTab = 0;
    int sortRank = 0;
    StoreProductDisplayType displayType{};
    std::string categoryName;
    std::string categoryDescription;
    CategoryType categoryType = CategoryType::BASIC;
    std::string bannerAsset;
    int titleTopColor = 0;
    int titleBottomColor = 0;

    /// Compares the sort ranks. A null category comes last.
    int CompareTo(const Ref<StoreSortingCategory>& other) const;

    static void Describe(Fields<StoreSortingCategory>& fields);
};

} // namespace Pellory
