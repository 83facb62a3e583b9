#pragma once

#include "runtime/value.h"

namespace Pellory {

struct GiftRequest;
struct UserPreview;

/// Fills the widget data of the cell that shows a gift.
class GiftWidgetDataFactory {
public:
    /// Whether this version of the game knows the reward in the gift. An unknown gift is shown without a picture, but
    /// it can be accepted.
    static bool HasKnownReward(const GiftRequest& gift);

    /// Writes the reward, the date and the message.
    static void PopulateBaseGiftWidgetData(const DictionaryRef& data, const Ref<GiftRequest>& gift);
    /// Writes the picture, level, tier and rarity of a piece of furniture. Does nothing if the gift is something else,
    /// or if it is unknown.
    static void PopulateEquipmentGiftWidgetData(const DictionaryRef& data, const Ref<GiftRequest>& gift);
    /// Writes the sender's name, group and avatar. `sender` is null until the client has received them.
    static void PopulateSender(const DictionaryRef& data, const Ref<GiftRequest>& gift, const Ref<UserPreview>& sender);
};

} // namespace Pellory
