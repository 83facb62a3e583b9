#pragma once

#include "foundation/localization/localized_string.h"
#include "game/common/records/reward_type.h"
#include "game/common/ui/view_widget_populator.h"
#include "game/core/records/other_user.h"

namespace Engine {
class InputField;
}

namespace Pellory {

class BuyCountInputPopulator;

/// Lets the player write a message for a gift, and sends both. If this fails, the view stays open.
class GiftMessagePopulator final : public ViewWidgetPopulator {
public:
    /// If the gift is a piece of furniture, `rewardInstanceId` is the id of this piece. For all other gifts, it is
    /// null.
    static ListRef BuildArgs(const Ref<OtherUser>& receiver, RewardType rewardType, int rewardId,
                             std::optional<int64_t> rewardInstanceId = {}) {
        return {receiver, rewardType, rewardId, rewardInstanceId};
    }

    static void Describe(Fields<GiftMessagePopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void DesignerInitialize() override;
    void RuntimeSetup(const ListRef& args) override;

private:
    bool HasAmountChoice() const { return rewardType != RewardType::EQUIPMENT; }
    int64_t GetMaxGiftAmount() const;
    int64_t GetGiftAmount() const;
    void OnSend();

    Handle<BuyCountInputPopulator> buyCountInputPopulator;
    Handle<InputField> messageInput;
    LocalizedString giftSuccessToastMessage = "The gift has been sent!";

    Ref<OtherUser> receiver;
    RewardType rewardType = RewardType::EQUIPMENT;
    int rewardId = 0;
    std::optional<int64_t> rewardInstanceId;
};

} // namespace Pellory
