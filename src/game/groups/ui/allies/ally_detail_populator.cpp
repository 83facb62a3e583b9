/*
 * Fills the view of one ally from a record that comes with the arguments, from `AllyStore` or,
 * failing both, from `AllyAPI`. `RuntimeSetup` tries the first two, and `StartRuntimePopulating`
 * then goes straight to `SetupAlly` or fetches first. From there on, store observers rewrite their
 * own part of `widgetData` at each change. The button callbacks read the member `ally` when they
 * run, so they act on the record that `OnAllyUpdate` stored last.
 */
#include "game/groups/ui/allies/ally_detail_populator.h"

#include "engine/data/type_registry.h"
#include "game/chat/model/block_store.h"
#include "game/chat/model/relationship_store.h"
#include "game/chat/ui/friends/ui_relationship_service.h"
#include "game/groups/model/ally_api.h"
#include "game/groups/model/ally_store.h"
#include "game/groups/ui/allies/ally_display_setting.h"
#include "game/groups/ui/allies/ally_widget_data_factory.h"
#include "game/groups/ui/allies/ui_ally_service.h"
#include "game/heroes/records/hero.h"
#include "game/heroes/ui/hero_widget_data_factory.h"
#include "game/profile/ui/profile_mini_populator.h"
#include "runtime/fields.h"
#include "ui/views/view_manager.h"

namespace Pellory {

void AllyDetailPopulator::Describe(Fields<AllyDetailPopulator>& fields) {
    using Self = AllyDetailPopulator;
    fields.Inherit<ViewWidgetPopulator>()
        .Add("profileMiniView", &Self::profileMiniView)
        .Add("privateChatView", &Self::privateChatView)
        .Add("allyDisplaySetting", &Self::allyDisplaySetting);
}

void AllyDetailPopulator::RuntimeInitialize() {
    AddCallback("on_avatar_clicked", [this](int /*avatarId*/, const Ref<User>& user) {
        ViewManager::Instance().PresentView(profileMiniView, ProfileMiniPopulator::BuildArgs(user));
    });
    AddCallback("on_hire", [this] { UIAllyService::BuyAlly(ally, allyDisplaySetting); });
    AddCallback("on_drop", [this] { UIAllyService::DropAlly(ally, allyDisplaySetting); });
    AddCallback("on_message_ally_user",
                [this] { ViewManager::Instance().PresentView(privateChatView, {ally->userId}); });
    AddCallback("on_block", [this] { UIRelationshipService::Block(ally->userId); });
    AddCallback("on_unblock", [this] { UIRelationshipService::Unblock(ally->userId); });
    AddCallback("on_add_friend", [this] { UIRelationshipService::AddFriend(ally->userId); });
    AddCallback("on_cancel_request", [this] { UIRelationshipService::CancelRequest(ally->userId); });
}

void AllyDetailPopulator::DesignerInitialize() {
    ViewWidgetPopulator::DesignerInitialize();
    AddCallback("on_avatar_clicked", [this] { ViewManager::Instance().PresentView(profileMiniView); });
    // Designer data comes without an ally record, so the chat view gets null in the place where
    // the runtime callback passes the user id.
    AddCallback("on_message_ally_user", [this] { ViewManager::Instance().PresentView(privateChatView, {nullptr}); });
}

void AllyDetailPopulator::RuntimeSetup(const ListRef& args) {
    // The list holds a key alone or a key and a record, depending on the `BuildArgs` overload that
    // made it. The store is only asked in the first case.
    ReadArguments(args, allyKey, ally);
    if (!ally)
        ally = AllyStore::Instance().GetAlly(allyKey.userId, allyKey.allyId);
}

void AllyDetailPopulator::StartRuntimePopulating() {
    // An ally's id is their hero type.
    const int heroType = allyKey.allyId;
    // This needs only the id, so the hero can already be shown while the ally is still being
    // fetched. An id without a hero record leaves these values unwritten.
    if (const Ref<Hero> hero = AllyExtension::GetHero(heroType)) {
        HeroWidgetDataFactory::PopulateHeroTagData(widgetData, *hero);
        HeroWidgetDataFactory::PopulateHeroPreviewData(widgetData, heroType, /*isPveHero=*/false);
    }
    // Stays false during a fetch, until `StartObserving` sets it to true.
    widgetData["is_loaded"] = ally != nullptr;
    if (ally)
        SetupAlly(ally);
    else
        FetchAlly();
}

void AllyDetailPopulator::FetchAlly() {
    // A repeat after a failure runs this whole function again, so it gets a newly tracked call and
    // asks for the same `allyKey`.
    const auto call = detailsStatus.TrackCall(/*repeatAfterFailure=*/{this, &AllyDetailPopulator::FetchAlly});
    AllyAPI::GetAlly(allyKey.userId, allyKey.allyId,
                     {this, call.OnSuccess([this](const Ref<Ally>& receivedAlly) { SetupAlly(receivedAlly); })},
                     {this, call.OnFailure()}, /*retry=*/true);
}

void AllyDetailPopulator::SetupAlly(const Ref<Ally>& receivedAlly) {
    ally = receivedAlly;
    detailsStatus.SetIsEmpty(/*isEmpty=*/false);
    // Taken once per setup and not in `OnAllyUpdate`. If the player hires the ally while the view
    // is open, `is_following_you` turns true but this value stays false until the next setup.
    initiallyHiredByMe = AllyExtension::IsHiredByMe(*ally);
    StartObserving();
}

void AllyDetailPopulator::StartObserving() {
    using Self = AllyDetailPopulator;
    // Removes the observers that an earlier call of this function has added. The function runs twice if the server's
    // answer with the ally arrives while another view covers this one: once for the answer, and once when this view is
    // shown again.
    observations.Clear();
    widgetData["is_loaded"] = true;
    AllyStore& allies = AllyStore::Instance();
    // The player's own offers are keyed by ally id alone, as the offering user is known. The early
    // return also skips the block and relationship observers, which would otherwise look up the
    // player's own id.
    if (AllyExtension::IsOfferedByMe(*ally))
        return CallNowAndOnChange(&Self::OnAllyUpdate, KeyIn(allies.offeredAllies, ally->allyId));
    // A change in either source runs the same full update. This key needs both ids, because
    // several players can offer the same hero.
    CallNowAndOnChange(&Self::OnAllyUpdate, KeyIn(allies.otherAllies, allyKey), allies.observableAllyStatsInfo);
    CallNowAndOnChange(&Self::OnBlockedUpdate, KeyIn(BlockStore::Instance().blockedUsers, ally->userId));
    CallNowAndOnChange(&Self::OnRelationshipUpdate, KeyIn(RelationshipStore::Instance().followed, ally->userId));
}

void AllyDetailPopulator::OnAllyUpdate() {
    // Kept in the member because `PopulateAllyData` looks up the latest record only for itself,
    // and the callbacks need it too.
    ally = AllyExtension::GetUpdatedAlly(ally);
    AllyWidgetDataFactory::PopulateAllyData(widgetData, ally, initiallyHiredByMe);
}

void AllyDetailPopulator::OnBlockedUpdate() {
    widgetData["is_blocked"] = BlockStoreUtils::IsBlockedUser(ally->userId);
}

void AllyDetailPopulator::OnRelationshipUpdate() {
    const Ref<Relationship> relationship = RelationshipStore::Instance().followed.Get(ally->userId);
    // Without a relationship record, both flags become false.
    widgetData["is_friend"] = relationship && RelationshipExtension::IsFriend(*relationship);
    widgetData["is_sent_request"] = relationship && RelationshipExtension::HasOutgoingFriendRequest(*relationship);
}

const Registration allyDetailPopulator([](TypeRegistry& types) { types.Add<AllyDetailPopulator>(); });

} // namespace Pellory
