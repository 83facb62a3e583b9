#include "game/realm/ui/march/march_loot_populator.h"

#include "engine/data/type_registry.h"
#include "engine/scene/scene_node.h"
#include "foundation/localization/localized_string.h"
#include "game/common/rewards/reward_service.h"
#include "game/common/ui/rewards/reward_detail_widget_data_factory.h"
#include "game/heroes/model/hero_extension.h"
#include "game/heroes/records/hero.h"
#include "game/inventory/ui/reward_cap_detail_bubble_populator.h"
#include "game/realm/model/marches/march_extension.h"
#include "game/realm/model/realm_store.h"
#include "runtime/fields.h"
#include "ui/views/view_manager.h"

namespace Pellory {

void MarchLootPopulator::RuntimeInitialize() {
    AddCallback("on_reward", &MarchLootPopulator::OnDetail);
}

void MarchLootPopulator::RuntimeSetup(const ListRef& args) {
    ReadArguments(args, march);
}

void MarchLootPopulator::StartRuntimePopulating() {
    if (!march)
        return DismissView();
    const Ref<Hero> hero = MarchExtension::GetPrimaryHero(*march);
    widgetData["title_text"] =
        Format(LocalizedString("{0}'s Carry"), hero ? HeroExtension::GetName(*hero) : march->ownerUsername);
    RealmStore& store = RealmStore::Instance();
    CallNowAndOnChange(&MarchLootPopulator::OnMarchUpdate, KeyIn(store.marches, march->Key()),
                       KeyIn(store.userMarchRewards, march->objectId));
}

void MarchLootPopulator::OnMarchUpdate() {
    const Ref<March> current = RealmStore::Instance().marches.Get(march->Key());
    if (!current)
        return DismissView();
    march = current;
    widgetData["razeze_img_address"] = march->PrimaryHeroTierDisplayedAsset();
    widgetData["is_overcap"] = MarchExtension::IsOverCap(*march); // Whether attackers can take any of the loot.
    PopulateUserMarchRewards();
}

void MarchLootPopulator::PopulateUserMarchRewards() {
    std::vector<Ref<Reward>> rewards;
    for (const Ref<UserMarchReward>& loot : RealmStore::Instance().userMarchRewards.Get(march->objectId))
        rewards.push_back(UserMarchRewardExtension::ToReward(*loot));
    // Each cell shows whether attackers can take a part of the reward. A tap runs `OnDetail`. The sub-cell identifiers
    // only matter to views that show the loot in a `Grid`, unlike the present one.
    widgetData["march_loot_list"] = RewardDetailWidgetDataFactory::PopulateRewards(
        /*dataList=*/{}, rewards,
        {.showOverCap = true,
         .protectedCapContext = GetProtectedCapContext(),
         .protectedCapSourceFilterFn = MarchExtension::GetAttributeSourceFilterFnForMarch(*march),
         .useSubCellIdentifiers = true,
         .includePresentViewParams = false});
}

DictionaryRef MarchLootPopulator::GetProtectedCapContext() const {
    return RewardService::GetProtectedCapContext(/*isMarch=*/true,
                                                 MarchExtension::GetDestinationType(*march).value_or(SiteType()));
}

void MarchLootPopulator::OnDetail(const ListRef& args) {
    const Ref<Reward> reward = args.Get(0).As<Ref<Reward>>();
    // The cell passes its own node as the last argument.
    const Vector3 cellPosition = args.Get(args.Count() - 1).As<Handle<SceneNode>>()->Position();
    const Vector2 bubblePosition = BubblePopoverWidgetPopulator::GetPositionAsChildView(
        *GetViewController(), cellPosition, *rewardCapDetailBubbleBounds);
    // The bubble explains how much of the reward is safe from attackers. This can depend on the march's destination,
    // and on the bonuses of its hero.
    ViewManager::Instance().PresentChildView(
        rewardCapDetailBubbleView.viewAddress, *GetViewController(), bubblePosition,
        RewardCapDetailBubblePopulator::BuildArgs(cellPosition, reward->rewardType, reward->rewardId, reward->amount,
                                                  GetProtectedCapContext(),
                                                  MarchExtension::GetAttributeSourceFilterFnForMarch(*march)));
}

void MarchLootPopulator::Describe(Fields<MarchLootPopulator>& fields) {
    fields.Inherit<ViewWidgetPopulator>()
        .Add("capBubble", &MarchLootPopulator::rewardCapDetailBubbleView)
        .Add("bubbleBounds", &MarchLootPopulator::rewardCapDetailBubbleBounds);
}

const Registration marchLootPopulator([](TypeRegistry& types) { types.Add<MarchLootPopulator>(); });

} // namespace Pellory
