#pragma once

#include "game/common/records/reward_type.h"
#include "game/store/records/product_details.h"

namespace Pellory {

/// Creates the cells for the products in the shop, and arranges them in rows. A product's style can set the width of
/// its cell ("cell_size") and of its row ("cells_per_row"), as multiples of the smallest cell.
class ProductCellFactory {
public:
    using Product = AbstractPromoProductDetails;
    /// The cell identifiers for local products with a single reward. The keys are the types of this reward.
    using SubCellIdentifiers = Dictionary<RewardType, std::string>;

    static constexpr int DEFAULT_CELL_SIZE = 1;
    static constexpr int DEFAULT_CELLS_PER_ROW = 3;
    static constexpr const char* CELL_SIZE_DELIMITER = "_";
    static constexpr const char* NO_BADGE_STYLE_KEY = "no_badge";

    /// Returns the widget data for the product's cell, which includes `rowNumber`.
    static DictionaryRef PopulateProduct(const Product& product, const SubCellIdentifiers& templatesForSingleReward,
                                         int rowNumber);
    /// Updates the entries of the cell that tell whether the player can buy the product.
    static void PopulateCanBuy(const DictionaryRef& cell, const Product& product);
    /// Arranges the cells in rows. Each cell gets the identifier of its row, such as "product_row_2_1", and a flag that
    /// tells whether it is the first cell of the row. Returns the number of rows.
    static int LayOutRows(const std::vector<Ref<Product>>& products, const ListRef& cells);

    /// Whether the product is marked as new. The style of a local product can prevent the badge.
    static bool ShowsBadge(const Product& product);
};

} // namespace Pellory
