#pragma once

#include "runtime/value.h"

#include <string_view>

namespace Pellory {

/// Leads to a place for furniture that suits a task: the view parameters of its popup, which brings the home there.
/// Of several, one whose slot's id begins with `preferred` comes first.
class FurnitureGuide {
public:
    /// To what is for sale, for an empty place if there still is one.
    static ValueList WhereToBuy(std::string_view preferred);
    static ValueList WhereToImprove(std::string_view preferred);
};

} // namespace Pellory
