#include "engine/data/type_registry.h"
#include "foundation/localization/localization_utility.h"
#include "foundation/localization/localized_string.h"
#include "game/common/attributes/attribute_service.h"
#include "game/common/attributes/pellory_attribute_groups.h"
#include "game/common/player_facing_errors.h"
#include "game/common/rewards/reward_service.h"
#include "game/common/ui/view_widget_populator.h"
#include "game/common/ui/widgets/avatar_widget_populator.h"
#include "game/core/stores/observer_store.h"
#include "game/core/stores/user_store.h"
#include "game/equipment/model/equipment_preview_datum.h"
#include "game/equipment/model/equipment_service.h"
#include "game/equipment/model/user_equipment_instance_extension.h"
#include "game/equipment/ui/ui_equipment_service.h"
#include "game/events/model/leaderboard/leaderboard_api.h"
#include "game/heroes/model/hero_service.h"
#include "game/heroes/model/hero_store.h"
#include "game/inventory/model/bank_store.h"
#include "game/inventory/model/inventory_service.h"
#include "game/inventory/model/resource_store.h"
#include "game/profile/ui/profile_mini_populator.h"
#include "game/realm/records/site_type.h"
#include "runtime/fields.h"
#include "runtime/numeric.h"
#include "runtime/text.h"
#include "ui/views/view_layer_pair.h"
#include "ui/views/view_manager.h"

#include <cmath>

namespace Pellory {
namespace {

/// The bar at the top of the screen. It shows the player's avatar and rank, the resources and the points.
class TopHudPopulator final : public ViewWidgetPopulator {
public:
    static void Describe(Fields<TopHudPopulator>& fields);

private:
    void RuntimeInitialize() override;
    void StartRuntimePopulating() override;

    DictionaryRef BuildResource(ResourceType type) const;
    void ObserveFurniturePreview();

    void UpdateResource(ResourceType type);
    void UpdateAllResources();
    /// `status` is the player's current status.
    void RequestRankIfStatusChanged(int64_t status);
    void OnUserUpdate();
    void OnPointsUpdated();
    void OnFurniturePreviewUpdated(const Value& preview);
    void RequestRank();
    void OnLeaderboardUserInfoSuccess(const Ref<LeaderboardPacket>& packet);
    void ShowRank(std::optional<int> rank);

    void OnAvatarClicked();
    void OnStatusClicked();

    ViewLayerPair rewardDetailPair;
    /// The view with the player's profile.
    ViewLayerPair avatarSelectionPair;
    ViewLayerPair leaderboardViewPair;
    /// The player's status when the client last requested their rank.
    std::optional<int64_t> statusAtLastRankRequest;
};

/// The resource that counts for the player's status. The bar shows the sum of this resource and the value of the
/// attribute group "status".
constexpr ResourceType statusResource = ResourceType::RES4;

const IRewardDetailFactory& Resources() {
    return RewardService::GetRewardTypeDetailFactory(RewardType::RESOURCE);
}

DictionaryRef HomeProtectedCapContext() {
    return RewardService::GetProtectedCapContext(/*isMarch=*/false, SiteType::USER_CITY);
}

std::string WidgetDataKeyOf(ResourceType type) {
    return ToLower(EnumName(type));
}

std::string Shortened(int64_t amount) {
    return LocalizationUtility::FormatDecimal(amount, /*shortenDecimal=*/true, /*shortenToKilo=*/true);
}

std::optional<int64_t> InstanceIdOrNull(const Ref<UserEquipmentInstance>& piece) {
    return piece ? std::optional<int64_t>(piece->instanceId) : std::nullopt;
}

/// Returns by how much the status changes if the player puts the previewed piece of furniture into a slot. Returns an
/// empty text if there is no preview, or if the piece is already in this slot.
std::string StatusChangeText(const Value& preview) {
    const auto previewPair = preview.TryAs<EquipmentPreviewPair>();
    if (!previewPair)
        return "";
    const Ref<UserEquipmentInstance> pieceInSlot = previewPair->first;
    const Ref<UserEquipmentInstance> previewedPiece = previewPair->second ? previewPair->second->instance : nullptr;
    if (InstanceIdOrNull(pieceInSlot) == InstanceIdOrNull(previewedPiece))
        return "";
    // A piece of furniture that is in use somewhere else already counts for the status, so moving it here gains
    // nothing.
    const bool isUnused = previewedPiece && !UserEquipmentInstanceExtension::IsEquipped(*previewedPiece);
    const auto change = SaturatingCast<int64_t>(
        std::floor(EquipmentService::StatusChangeBetweenEquipment(pieceInSlot, isUnused ? previewedPiece : nullptr)));
    if (change == 0)
        return "<color=grey> " + LocalizedString("(NO CHANGE)").ToString() + "</color>";
    return (change > 0 ? "<color=green>+" : "<color=red>") + LocalizationUtility::FormatDecimal(change) + "</color>";
}

} // namespace

void TopHudPopulator::RuntimeInitialize() {
    AddCallback("on_avatar_clicked", &TopHudPopulator::OnAvatarClicked);
    AddCallback("on_leaderboard_clicked", &TopHudPopulator::OnStatusClicked);
    widgetData["player_name"] = "";
    widgetData["power"] = 0; // This stays 0, and the bar doesn't show it.
    for (const ResourceType type : InventoryService::ResourceTypes())
        widgetData[WidgetDataKeyOf(type)] = BuildResource(type);
    // "bt_params" contains the view that a tap opens, and its arguments.
    widgetData["points"] =
        DictionaryRef{{"amount", 0},
                      {"amount_number", 0},
                      {"bt_params", RewardModelUtility::BuildRewardDetailArgs(
                                        RewardType::PREMIUM, /*rewardId=*/0, /*amount=*/{}, /*showOwnedCount=*/true,
                                        /*viewLayerPair=*/&rewardDetailPair, /*showInventory=*/true)}};
    ShowRank(std::nullopt);
}

DictionaryRef TopHudPopulator::BuildResource(ResourceType type) const {
    const int id = static_cast<int>(type);
    const std::optional<Reward::Detail> detail = Resources().GetDetail(id);
    // Hides the owned amount in the popup of the status resource. The bar shows this amount plus the value of the
    // attribute group "status", but the popup would show the amount alone.
    const bool showOwnedCount = type != statusResource;
    // "bt_params" contains the view that a tap opens, and its arguments.
    return {{"resource_icon", detail ? Value(detail->assetName) : Value()},
            {"amount", 0},
            {"amount_number", 0},
            {"bt_params", RewardModelUtility::BuildRewardDetailArgs(RewardType::RESOURCE, id, /*amount=*/{},
                                                                    showOwnedCount, /*viewLayerPair=*/&rewardDetailPair,
                                                                    /*showInventory=*/true, HomeProtectedCapContext())},
            {"navigation_link_params", DictionaryRef{{"resource_type", EnumName(type)}}}};
}

void TopHudPopulator::StartRuntimePopulating() {
    using Self = TopHudPopulator;
    statusAtLastRankRequest.reset(); // Lets `UpdateAllResources` request the player's rank again.
    for (const ResourceType type : InventoryService::ResourceTypes()) {
        observations.Observe(KeyIn(ResourceStore::Instance().displayedResources, static_cast<int>(type)),
                             {this, [this, type] { UpdateResource(type); }});
    }
    // Also observes the heroes, because those who defend the home change how much of each resource is protected.
    CallNowAndOnChange(&Self::UpdateAllResources, HeroStore::Instance().userHeroes,
                       AttributeService::ValueOf(PelloryAttributeGroups::PROTECTED_CAP),
                       AttributeService::ValueOf(PelloryAttributeGroups::STATUS));
    CallNowAndOnChange(&Self::OnUserUpdate, UserStore::Instance().observableGameUser);
    CallNowAndOnChange(&Self::OnPointsUpdated,
                       KeyIn(BankStore::Instance().bankAccountAmounts, BankAccountType::POINTS));
    ObserveFurniturePreview();
}

// While the player tries out a piece of furniture in a slot, the bar shows how using it would change the status.
void TopHudPopulator::ObserveFurniturePreview() {
    const std::string key = UIEquipmentService::GetGlobalEquipmentInstancePreviewKey();
    const ObserverStore::Observer observer{
        this, [this](const Value&, const Value& preview) { OnFurniturePreviewUpdated(preview); }};
    OnFurniturePreviewUpdated(ObserverStore::Instance().Observe(observations, key, observer));
}

void TopHudPopulator::UpdateResource(ResourceType type) {
    const int id = static_cast<int>(type);
    // The player's status is the sum of one resource and the value of an attribute group.
    const float statusAttribute = type == statusResource ? AttributeService::Query(PelloryAttributeGroups::STATUS) : 0;
    const double amount = static_cast<double>(Resources().GetOwnedAmount(id, /*offsetAmount=*/0)) + statusAttribute;
    const auto wholeAmount = SaturatingCast<int64_t>(amount);
    // The heroes who defend the home can change how much of the resource is protected.
    const float protectedCap =
        Resources().GetProtectedCap(id, HomeProtectedCapContext(), HeroService::GetDefendingHeroSourceFilterFn());
    const float capProgress = protectedCap > 0 ? static_cast<float>(amount / protectedCap) : 1;
    const bool isLootable = Resources().IsLootable(id);
    const bool isAmountKnown = ResourceStore::Instance().displayedResources.Get(id) != nullptr;

    const auto resource = widgetData.At(WidgetDataKeyOf(type)).As<DictionaryRef>();
    resource["amount"] = isAmountKnown
                             ? LocalizationUtility::FormatTruncatedDecimal(wholeAmount, /*shortenDecimal=*/true,
                                                                           /*shortenToKilo=*/true)
                             : "0";
    resource["amount_number"] = isAmountKnown ? wholeAmount : 0;
    resource["is_overcap"] = isLootable && amount > protectedCap;
    resource["resource_cap_progress"] = isLootable ? capProgress : 0;
    SetDirty();
    if (type == statusResource)
        RequestRankIfStatusChanged(wholeAmount);
}

void TopHudPopulator::UpdateAllResources() {
    for (const ResourceType type : InventoryService::ResourceTypes())
        UpdateResource(type);
}

void TopHudPopulator::RequestRankIfStatusChanged(int64_t status) {
    // This function runs after each update of the resource, even if the status is still the same.
    if (status == statusAtLastRankRequest)
        return;
    statusAtLastRankRequest = status;
    RequestRank();
}

void TopHudPopulator::OnUserUpdate() {
    if (const Ref<User> user = UserStore::Instance().GetGameUser())
        widgetData["avatar"] = AvatarWidgetPopulator::PopulateWidgetData(user->avatarId);
}

void TopHudPopulator::OnPointsUpdated() {
    const auto points = widgetData.At("points").As<DictionaryRef>();
    points["amount"] = Shortened(BankStore::Instance().Points());
    points["amount_number"] = BankStore::Instance().Points();
}

void TopHudPopulator::OnFurniturePreviewUpdated(const Value& preview) {
    const std::string change = StatusChangeText(preview);
    widgetData["change_in_status"] = change;
    widgetData["has_status_change"] = !change.empty();
    SetDirty();
}

void TopHudPopulator::RequestRank() {
    LeaderboardAPI::GetUserStatusLeaderboard(
        /*global=*/false, {this, &TopHudPopulator::OnLeaderboardUserInfoSuccess},
        /*failure=*/RetryLater({this, &TopHudPopulator::RequestRank}), /*retry=*/true);
}

void TopHudPopulator::OnLeaderboardUserInfoSuccess(const Ref<LeaderboardPacket>& packet) {
    const Ref<LeaderboardUser> player = packet ? packet->userStatusLeaderboardUserInfo : nullptr;
    ShowRank(player ? player->rank : std::nullopt);
}

void TopHudPopulator::ShowRank(std::optional<int> rank) {
    widgetData["show_leaderboard_rank"] = rank.has_value();
    widgetData["rank_text"] = rank ? Value(Shortened(*rank)) : Value(0);
    SetDirty();
}

void TopHudPopulator::OnAvatarClicked() {
    ViewManager::Instance().PresentView(avatarSelectionPair,
                                        ProfileMiniPopulator::BuildArgs(UserStore::Instance().GetGameUser()));
}

void TopHudPopulator::OnStatusClicked() {
    // Requests the rank again, so that the bar shows the same rank as the leaderboard. Another player may have
    // overtaken this one.
    RequestRank();
    ViewManager::Instance().PresentView(leaderboardViewPair);
}

void TopHudPopulator::Describe(Fields<TopHudPopulator>& fields) {
    using Self = TopHudPopulator;
    fields.Inherit<ViewWidgetPopulator>()
        .Add("rewardDetailView", &Self::rewardDetailPair)
        .Add("profileView", &Self::avatarSelectionPair)
        .Add("leaderboardView", &Self::leaderboardViewPair);
}

const Registration topHudPopulator([](TypeRegistry& types) { types.Add<TopHudPopulator>(); });

} // namespace Pellory
