/*
 * Turns changes in NoticeStore into toasts. One observer per notice category receives the previous
 * values of the changed notices, looks up the current ones, and drops those that were removed,
 * repeated or already read. What remains is dispatched by type to a helper, which collects the
 * toast's data and hands it to PelloryToastManager. Some helpers also need a march from
 * RealmStore, and show nothing if it isn't there. Default notices are marked as viewed after their
 * toasts have been produced, because the filter lets through unread notices only.
 */
#include "game/chat/ui/notice_toast_producer.h"

#include "app/base_application.h"
#include "game/chat/model/notice_store.h"
#include "game/common/pellory_view_constants.h"
#include "game/common/toasts/pellory_toast_manager.h"
#include "game/common/ui/widgets/avatar_widget_populator.h"
#include "game/groups/ui/gifts/gift_service.h"
#include "game/realm/model/realm_store.h"
#include "game/realm/records/march.h"

namespace Pellory {
namespace {

// Compares content, not ids. A new notice has no previous value and so never counts as sent again,
// while a known id with a different type or different data may get another toast.
bool IsSentAgain(const Notice& notice, const Ref<Notice>& previous) {
    return previous && previous->type == notice.type && previous->data == notice.data;
}

/// If a `PluralToastMergeHandler` merges such toasts, the text is `pluralMessage`, in which {0} is their number.
void ShowNoticeMessage(ToastType type, const Notice& notice, const char* pluralMessage = nullptr) {
    const DictionaryRef args{{"message", notice.Message()}};
    // Without a plural text the key is left out entirely, as for group alerts.
    if (pluralMessage)
        args.Add("message_plural", pluralMessage);
    PelloryToastManager::Instance().Enqueue(type, args);
}

void ShowToastOf(ToastType type, const ListRef& formatArgs = {}, const DictionaryRef& widgetData = {}) {
    PelloryToastManager::Instance().ShowToastToPlayer(type, formatArgs, widgetData);
}

// Looks in the given marches for the one that the notice names. The result is null if the notice
// has no "march_id", or if the map has no march of type USER_REUSABLE with that id.
Ref<March> FindMarch(const Notice& notice, const Dictionary<RealmKey, Ref<March>>& marches) {
    const auto id = FromValue<std::optional<int64_t>>(notice.data.Get("march_id"), "march_id");
    return id ? marches.Get({MarchType::USER_REUSABLE, *id}) : nullptr;
}

// Returns null also if the player's march exists but isn't a defensive reinforcement, so callers
// need just one check.
Ref<March> FindOwnReinforcement(const Notice& notice) {
    const Ref<March> march = FindMarch(notice, RealmStore::Instance().userMarches);
    return march && march->IsDefensiveReinforce() ? march : nullptr;
}

void ShowBattle(const Notice& notice) {
    // "battle_result" is a text that says who has won. Not every server sends it.
    const Value result = notice.data.Get("battle_result");
    // Without a result the "message" key is absent, rather than present with a null value.
    ShowToastOf(ToastType::BattleComplete, /*formatArgs=*/{},
                result.IsNull() ? DictionaryRef() : DictionaryRef{{"message", result}});
}

// The toast needs the size and target of the player's own march, so there is none if that march is
// no longer in the store.
void ShowAttackOnDefendedCity(const Notice& notice) {
    if (const Ref<March> ownMarch = FindOwnReinforcement(notice))
        ShowToastOf(ToastType::IncomingAttackOnDefendedCity, {ownMarch->Size(), ownMarch->TargetName()});
}

// The same notice type serves both sides. If the march is the player's own reinforcement, the
// toast names its target. Otherwise the march is looked up among the realm's marches, and the
// toast names its owner. If neither lookup succeeds, there is no toast.
void ShowReinforcementReturned(const Notice& notice) {
    if (const Ref<March> ownMarch = FindOwnReinforcement(notice))
        ShowToastOf(ToastType::DefensiveReinforcementReturn, {ownMarch->Size(), ownMarch->TargetName()});
    else if (const Ref<March> otherMarch = FindMarch(notice, RealmStore::Instance().marches))
        ShowToastOf(ToastType::DefensiveReinforcementRecall, {otherMarch->Size(), otherMarch->ownerUsername});
}

void ShowReceivedGift(const Notice& notice) {
    // While gifting isn't unfolded, the notice is dropped here without a toast.
    if (!GiftService::IsGiftingUnfolded())
        return;
    const ListRef giftInboxParams =
        ViewLayerPairExtension::ToViewParams(PelloryViewConstants::Instance().viewGiftInboxDialog);
    ShowToastOf(ToastType::GiftReceived, /*formatArgs=*/{},
                {{"title", notice.FromUsername()},
                 {"avatar", AvatarWidgetPopulator::PopulateWidgetData(notice.AvatarId())},
                 {"present_view_params", giftInboxParams}});
}

} // namespace

void NoticeToastProducer::StartProducing() {
    for (auto& [category, notices] : NoticeStore::Instance().notices) {
        // The diff doesn't say which category it belongs to, so each observer carries its own copy
        // of the category.
        const auto onChanged = [category](const NoticeStore::Notices::Map& diff) { OnNoticesChanged(category, diff); };
        observations.ObserveDiff(notices, {this, onChanged});
    }
    // Marks once at the start, since later calls come only with a change in the default category.
    MarkDefaultNoticesRead();
}

void NoticeToastProducer::OnNoticesChanged(NoticeCategory category,
                                           const Dictionary<int, Ref<Notice>>& previousByChangedId) {
    // Changes that arrive before the login is complete produce no toasts, but default notices
    // among them are still marked as viewed below.
    if (BaseApplication::Instance().LoginCompleted()) {
        // `previous` is null if the notice is new.
        for (const auto& [id, previous] : previousByChangedId) {
            // The diff has only old values, so the current notice comes from the store. It is null
            // if the change was a removal. For example, if id 7 maps to null and the store now has
            // an unread notice 7, it gets a toast; if 7 maps to an equal notice, it doesn't.
            const Ref<Notice> notice = NoticeStore::Instance().notices.at(category).Get(id);
            if (notice && !IsSentAgain(*notice, previous) && NoticeExtension::IsUnread(*notice))
                ProduceToastForNotice(*notice);
        }
    }
    // No screen lists the notices of this category.
    if (category == NoticeCategory::DEFAULT)
        MarkDefaultNoticesRead();
}

// Types without a case fall to the default and stay silent, so a new notice type needs a case here
// to get a toast.
void NoticeToastProducer::ProduceToastForNotice(const Notice& notice) {
    switch (notice.type) {
    case NoticeType::GROUP_ALERT: return ShowNoticeMessage(ToastType::GroupAlert, notice);
    case NoticeType::ALLY_SOLD:
        return ShowNoticeMessage(ToastType::AllySold, notice, /*pluralMessage=*/"{0} of your allies were hired away");
    case NoticeType::ALLY_HIRE:
        return ShowNoticeMessage(ToastType::AllyHiredByOther, notice,
                                 /*pluralMessage=*/"{0} of your razezes are now allied");
    case NoticeType::ALLY_REFUND:
        return ShowNoticeMessage(
            ToastType::AllyRefundReceived, notice,
            /*pluralMessage=*/"You have received refunds as {0} of your allies are no longer active");
    case NoticeType::ALLY_DROP:
        return ShowNoticeMessage(ToastType::AllyDroppedByOther, notice,
                                 /*pluralMessage=*/"{0} of your razezes are no longer allied");
    case NoticeType::COMBAT: return ShowBattle(notice);
    case NoticeType::SCOUT: return ShowToastOf(ToastType::ScoutingComplete);
    case NoticeType::GATHERING: return ShowToastOf(ToastType::GatheringComplete);
    case NoticeType::DUMPING: return ShowToastOf(ToastType::DumpingComplete);
    case NoticeType::SCOUTED: return ShowToastOf(ToastType::Scouted, {notice.FromUsername(), notice.TargetName()});
    case NoticeType::DEFENDED_CITY_UNDER_ATTACK: return ShowAttackOnDefendedCity(notice);
    case NoticeType::DEFENSIVE_REINFORCEMENT_RETURNED: return ShowReinforcementReturned(notice);
    // A gift request is a gift that another player offers.
    case NoticeType::GIFT_REQUEST_RECEIVED: return ShowReceivedGift(notice);
    default: return;
    }
}

// Moves the last viewed id of the category up to its last known id, which covers several new
// notices in one step.
void NoticeToastProducer::MarkDefaultNoticesRead() {
    NoticeStore& store = NoticeStore::Instance();
    store.SetLastViewedId(NoticeCategory::DEFAULT, store.lastIds.At(NoticeCategory::DEFAULT));
}

} // namespace Pellory
