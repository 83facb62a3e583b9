#pragma once

#include "runtime/value.h"

namespace Pellory {

struct GiftRequest;
struct UserPreview;

/// The data of a gift's row.
class GiftWidgetDataFactory {
public:
    /// Whether the tables have what is given. A gift that they lack shows no picture, but can be accepted.
    static bool IsKnown(const GiftRequest& gift);

    /// What it is, from when and with which words.
    static void PopulateBaseGiftWidgetData(const ValueDictionary& data, const Ref<GiftRequest>& gift);
    /// The piece of furniture, as its giver has improved it. Does nothing for another gift.
    static void PopulateEquipmentGiftWidgetData(const ValueDictionary& data, const Ref<GiftRequest>& gift);
    /// The preview is null until it has arrived.
    static void PopulateSender(const ValueDictionary& data, const Ref<GiftRequest>& gift,
                               const Ref<UserPreview>& sender);
};

} // namespace Pellory
