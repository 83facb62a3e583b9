#include "game/groups/ui/allies/ally_notice_widget_data_factory.h"

#include "foundation/localization/localization_utility.h"
#include "foundation/logging/logging.h"
#include "game/chat/records/notice.h"
#include "game/common/records/reward.h"
#include "game/common/rewards/reward_service.h"
#include "game/common/ui/widgets/avatar_widget_populator.h"
#include "game/core/records/user.h"
#include "game/groups/records/ally.h"
#include "game/heroes/ui/hero_widget_data_factory.h"
#include "runtime/text.h"

namespace Pellory {
namespace {

std::string CellIdentifier(NoticeType type) {
    switch (type) {
    case NoticeType::ALLY_SOLD: return "sold";
    case NoticeType::ALLY_HIRE: return "hire";
    case NoticeType::ALLY_REFUND: return "refund";
    case NoticeType::ALLY_DROP: return "drop";
    default: Logging::LogError("Invalid ally notice type: {0}", EnumName(type)); return "";
    }
}

/// Returns the icon of a reward, or null if this version of the game doesn't know the reward.
Value IconOf(RewardType type, int id) {
    if (!RewardService::HasDetailFactory(type))
        return {};
    const std::optional<Reward::Detail> detail = RewardService::GetRewardTypeDetailFactory(type).GetDetail(id);
    return detail ? Value(detail->assetName) : Value();
}

void PopulateUserData(const DictionaryRef& parent, const char* key, std::optional<int> userId,
                      const std::string& tagAndUsername, int avatarId) {
    const UserExtension::TagAndUsername name = UserExtension::SplitTagAndUsername(tagAndUsername);
    const std::string tag = name.groupTag.value_or("");
    // `name.username` may begin with the space after the tag.
    parent[key] = DictionaryRef{{"username_text", TrimStart(name.username)},
                                {"group_tag_text", tag},
                                {"is_in_group", !tag.empty()},
                                {"avatar", AvatarWidgetPopulator::PopulateWidgetData(avatarId, /*context=*/userId)}};
}

} // namespace

void AllyNoticeWidgetDataFactory::PopulateNoticeData(const DictionaryRef& data, const Notice& notice) {
    const auto writeAmount = [&](const char* key, int64_t amount) {
        data[key] = amount == Notice::NULL_VALUE
                        ? std::string()
                        : LocalizationUtility::FormatDecimal(amount, /*shortenFromThisNumber=*/NameOfNumber::M_MILLION);
    };
    // An ally's owner is the player who has hired them.
    const auto writeOwner = [&](const char* key) {
        PopulateUserData(data, key, notice.OwnerUserId(), notice.OwnerUsername(), notice.OwnerAvatarId());
    };
    const bool isRefund = notice.type == NoticeType::ALLY_REFUND;
    data["cell_identifier"] = CellIdentifier(notice.type);
    data["data_identifier"] = notice.id;
    writeAmount("profit_text", notice.Profit());
    writeAmount("refund_text", notice.Refund());
    writeAmount("cost_text", notice.GetCost());
    writeAmount("previous_cost_text", notice.PreviousCost());
    data["cost_icon_address"] = isRefund ? IconOf(RewardType(notice.GetRewardType()), notice.RewardId())
                                         : IconOf(RewardType::RESOURCE, static_cast<int>(AllyExtension::costResource));
    data["time_text"] = LocalizationUtility::TimestampToTimeSince(notice.timestamp);
    HeroWidgetDataFactory::PopulateHeroPreviewData(data, /*heroType=*/notice.AllyId(), /*isPveHero=*/false);

    // `ALLY_HIRE` means that somebody has hired the player's own hero, and `ALLY_SOLD` that somebody has hired an ally
    // away from the player. For `ALLY_REFUND`, the avatar gets no user id, so a tap on it opens no profile.
    if (isRefund || notice.type == NoticeType::ALLY_SOLD) {
        const std::optional<int> allyUserId = isRefund ? std::nullopt : std::optional(notice.AllyUserId());
        PopulateUserData(data, "ally_user", allyUserId, notice.AllyUsername(), notice.AllyAvatarId());
    }
    if (notice.type == NoticeType::ALLY_SOLD || notice.type == NoticeType::ALLY_HIRE)
        writeOwner("buyer_user");
    if (notice.type == NoticeType::ALLY_DROP)
        writeOwner("dropper_user");
}

} // namespace Pellory
