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

/// Sends one gift, with a few words. It stays open until the server has taken the gift.
class GiftMessagePopulator final : public ViewWidgetPopulator {
public:
    /// A piece of furniture has an instance id.
    static ValueList BuildArgs(const Ref<OtherUser>& targetUser, RewardType rewardType, int rewardId,
                               std::optional<int64_t> rewardInstanceId = {}) {
        return {targetUser, rewardType, rewardId, rewardInstanceId};
    }

    static void Describe(Fields<GiftMessagePopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void DesignerInitialize() override;
    void RuntimeSetup(const ValueList& args) override;

private:
    bool HasAmountChoice() const { return rewardType != RewardType::EQUIPMENT; }
    int64_t GetMaxGiftAmount() const;
    int64_t GetGiftAmount() const;
    void OnSend();

    Handle<BuyCountInputPopulator> buyCountInputPopulator;
    Handle<InputField> messageInput;
    LocalizedString giftSuccessToastMessage = "The gift has been sent!";

    Ref<OtherUser> targetUser;
    RewardType rewardType = RewardType::EQUIPMENT;
    int rewardId = 0;
    std::optional<int64_t> rewardInstanceId;
};

} // namespace Pellory
