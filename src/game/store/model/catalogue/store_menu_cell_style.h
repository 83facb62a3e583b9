/*
 * Describes how the shop's categories look; `StoreService` keeps one such style for each category
 * type.
 */
#pragma once

#include "engine/math/color.h"
#include "game/store/records/store_layout.h"

namespace Engine {
class Sprite;
}

namespace Pellory {

struct StoreMenuCellStyle {
    Color topFillColor;
    Color bottomFillColor;
    Ref<Sprite> bevelSprite;
    Color textColor;
    bool showBannerIcons = false;
};

struct SortingCategoryTypeStyle : StoreMenuCellStyle {
    // The braces give the type a defined start value.
    StoreSortingCategory::CategoryType categoryType{};
};

} // namespace Pellory
