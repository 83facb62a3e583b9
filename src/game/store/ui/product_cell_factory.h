#pragma once

#include "game/common/records/reward_type.h"
#include "game/store/records/product_details.h"

namespace Pellory {

/// The cells of the store's products, and the rows in which they lie. A product's style says how many units wide its
/// cell is ("cell_size"), and how many units its row has ("cells_per_row").
class ProductCellFactory {
public:
    using Product = AbstractPromoProductDetails;
    /// By the type of the one reward.
    using SubCellIdentifiers = Dictionary<RewardType, std::string>;

    static constexpr int DEFAULT_CELL_SIZE = 1;
    static constexpr int DEFAULT_CELLS_PER_ROW = 3;
    static constexpr const char* CELL_SIZE_DELIMITER = "_";
    static constexpr const char* NO_BADGE_STYLE_KEY = "no_badge";

    /// `rowNumber` is that of its section's first row.
    static ValueDictionary PopulateProduct(const Product& product, const SubCellIdentifiers& singleLocalProducts,
                                           int rowNumber);
    /// What changes with what the player has.
    static void PopulateCanBuy(const ValueDictionary& cell, const Product& product);
    /// Gives the cells the names of their rows, such as "product_row_2_1", and says where each row begins. Returns how
    /// many there are.
    static int LayOutRows(const std::vector<Ref<Product>>& products, const ValueList& cells);

    /// By the store's sets of products that are new to the player.
    static bool ShowsBadge(const Product& product);
};

} // namespace Pellory
