#include "engine/data/type_registry.h"
#include "foundation/localization/localization_utility.h"
#include "game/chat/model/notice_store.h"
#include "game/common/player_facing_errors.h"
#include "game/common/toasts/pellory_toast_manager.h"
#include "game/core/stores/user_store.h"
#include "game/groups/ui/allies/ally_detail_populator.h"
#include "game/groups/ui/allies/ally_display_setting.h"
#include "game/groups/ui/allies/ally_notice_widget_data_factory.h"
#include "game/inventory/model/inventory_api.h"
#include "game/inventory/model/resource_store.h"
#include "game/inventory/model/resource_utility.h"
#include "game/profile/ui/profile_mini_populator.h"
#include "runtime/fields.h"
#include "runtime/sort.h"
#include "ui/views/view_layer_pair.h"
#include "ui/views/view_manager.h"
#include "ui/widgets/on_enable_widget_populator.h"

namespace Pellory {
namespace {

/// Lists the notices about allies, the newest first, and marks them as viewed. The player can also collect the
/// resources that they have earned with allies.
class AllyActivityPopulator final : public OnEnableWidgetPopulator {
public:
    static void Describe(Fields<AllyActivityPopulator>& fields);

protected:
    void RegisterCallbacks() override;
    void StartRuntimePopulating() override;

private:
    void LoadEarnings();
    /// `diff` maps the id of each changed notice to its former record, or to null if the notice is new.
    void OnNoticesChanged(const NoticeStore::Notices::Map& diff);
    void Refill();
    void OnCollectableAmountUpdate();

    void OnView(const Ref<Notice>& notice);
    void OnAvatarClicked(int avatarId, std::optional<int> userId);
    void OnCollect();

    ViewLayerPair allyView;
    ViewLayerPair profileMiniView;
    Ref<AllyDisplaySetting> allyDisplaySetting;
};

constexpr ResourceType earnedResource = ResourceType::RES2;
constexpr int earnedResourceType = static_cast<int>(earnedResource);

} // namespace

void AllyActivityPopulator::Describe(Fields<AllyActivityPopulator>& fields) {
    using Self = AllyActivityPopulator;
    fields.Inherit<OnEnableWidgetPopulator>()
        .Add("allyView", &Self::allyView)
        .Add("profileMiniView", &Self::profileMiniView)
        .Add("allyDisplaySetting", &Self::allyDisplaySetting);
}

void AllyActivityPopulator::RegisterCallbacks() {
    using Self = AllyActivityPopulator;
    if (useDesignerData) {
        AddCallback("on_view", [this] { ViewManager::Instance().PresentView(allyView); });
        AddCallback("on_avatar_clicked", [this] { ViewManager::Instance().PresentView(profileMiniView); });
        return;
    }
    AddCallback("on_view", &Self::OnView);
    AddCallback("on_avatar_clicked", &Self::OnAvatarClicked);
    AddCallback("on_collect", &Self::OnCollect);
}

void AllyActivityPopulator::StartRuntimePopulating() {
    observations.ObserveDiff(NoticeStore::Instance().notices.at(NoticeCategory::ALLY),
                             {this, &AllyActivityPopulator::OnNoticesChanged});
    // The server calls the earnings from allies unlootable resources.
    CallNowAndOnChange(&AllyActivityPopulator::OnCollectableAmountUpdate,
                       KeyIn(ResourceStore::Instance().unlootableResources, earnedResourceType));
    LoadEarnings();
    Refill();
}

void AllyActivityPopulator::LoadEarnings() {
    ResourceAPI::GetUnlootableResources(/*success=*/{},
                                        /*failure=*/RetryLater({this, &AllyActivityPopulator::LoadEarnings}),
                                        /*retry=*/true);
}

void AllyActivityPopulator::OnNoticesChanged(const NoticeStore::Notices::Map& diff) {
    // Requests the earnings again if there is a new notice, because the event that it reports may have earned the
    // player some resources.
    if (std::ranges::any_of(diff, [](const auto& change) { return !change.value; }))
        LoadEarnings();
    Refill();
}

void AllyActivityPopulator::Refill() {
    NoticeStore& store = NoticeStore::Instance();
    std::vector<Ref<Notice>> notices = store.notices.at(NoticeCategory::ALLY).Values();
    // The newest notice comes first.
    Sort(notices, [](const Ref<Notice>& a, const Ref<Notice>& b) {
        return Compare(std::pair(b->timestamp, b->id), std::pair(a->timestamp, a->id));
    });
    const ListRef cells;
    for (const Ref<Notice>& notice : notices) {
        const DictionaryRef cell{{"view_params", ListRef{notice}}};
        AllyNoticeWidgetDataFactory::PopulateNoticeData(cell, *notice);
        cells.Add(cell);
    }
    widgetData["activity_list"] = cells;
    widgetData["activity_count"] = cells.Count();
    SetDirty();
    // Marks all notices about allies as viewed.
    store.SetLastViewedId(NoticeCategory::ALLY, store.lastIds.Get(NoticeCategory::ALLY));
}

void AllyActivityPopulator::OnCollectableAmountUpdate() {
    const int64_t amount = ResourceStore::Instance().unlootableResources.Get(earnedResourceType);
    widgetData["can_collect"] = amount > 0;
    widgetData["collectable_text"] = LocalizationUtility::FormatDecimal(amount);
    widgetData["collectable_icon_address"] = ResourceUtility::GetIconName(earnedResource);
}

void AllyActivityPopulator::OnView(const Ref<Notice>& notice) {
    if (notice->type == NoticeType::ALLY_REFUND)
        return;
    const int userId = notice->type == NoticeType::ALLY_SOLD ? notice->AllyUserId() : UserStore::Instance().UserId();
    ViewManager::Instance().PresentView(allyView, AllyDetailPopulator::BuildArgs(userId, notice->AllyId()));
}

void AllyActivityPopulator::OnAvatarClicked(int /*avatarId*/, std::optional<int> userId) {
    if (userId)
        ViewManager::Instance().PresentView(profileMiniView, ProfileMiniPopulator::BuildArgs(*userId));
}

void AllyActivityPopulator::OnCollect() {
    const auto onSuccess = [settings = allyDisplaySetting](const Value&) {
        PelloryToastManager::Instance().ShowToastToPlayer(
            ToastType::AllyResourceCollected,
            Format(settings->resourceCollectSuccess, ResourceUtility::GetResourceName(earnedResource)));
    };
    // Players earn "unlootable resources" when others hire their heroes, or hire allies away from them.
    ResourceAPI::CollectUnlootableResources(onSuccess, GetPlayerFacingFailureCallback(),
                                            /*retry=*/true);
}

const Registration allyActivityPopulator([](TypeRegistry& types) { types.Add<AllyActivityPopulator>(); });

} // namespace Pellory
