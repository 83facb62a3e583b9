/*
 * Shows the blocked users and lets the player unblock them. The rows are built from `BlockStore`
 * alone: first from what it already holds, and again whenever it changes. A request at the start
 * asks the server for the blocked users, and `listStatus` follows that request.
 */
#include "engine/data/type_registry.h"
#include "foundation/localization/localization_service.h"
#include "game/chat/model/block_store.h"
#include "game/chat/ui/friends/block_api.h"
#include "game/chat/ui/friends/ui_relationship_service.h"
#include "game/common/ui/awaited_list.h"
#include "game/common/ui/user_widget_data_factory.h"
#include "game/common/ui/view_widget_populator.h"
#include "game/core/records/user.h"
#include "runtime/sort.h"

namespace Pellory {
namespace {

/// Lists the users whom the player has blocked, sorted by name.
class BlockListPopulator final : public ViewWidgetPopulator {
protected:
    void RuntimeInitialize() override;
    void StartRuntimePopulating() override;

private:
    void FetchBlockedUsers();
    void OnBlockedUsersUpdate();

    AwaitedList listStatus{*this, widgetData};
};

} // namespace

void BlockListPopulator::RuntimeInitialize() {
    // The argument is the user whom `OnBlockedUsersUpdate` puts into `unblock_params`.
    AddCallback("on_unblock", [](const Ref<User>& user) { UIRelationshipService::Unblock(user->userId); });
}

void BlockListPopulator::StartRuntimePopulating() {
    CallNowAndOnChange(&BlockListPopulator::OnBlockedUsersUpdate, BlockStore::Instance().blockedUsers);
    FetchBlockedUsers();
}

void BlockListPopulator::FetchBlockedUsers() {
    const auto call = listStatus.TrackCall(/*repeatAfterFailure=*/{this, &BlockListPopulator::FetchBlockedUsers});
    // `OnSuccess` gets no handler, because the rows follow the store and not this answer.
    BlockAPI::GetBlockedUsers({this, call.OnSuccess()}, {this, call.OnFailure()}, /*retry=*/true);
}

void BlockListPopulator::OnBlockedUsersUpdate() {
    std::vector<Ref<User>> users = BlockStore::Instance().blockedUsers.Values();
    const Culture culture = LocalizationService::CurrentCultureInfo();
    // Compares by the current culture, whose order can differ from that of the character codes.
    Sort(users, [&](const Ref<User>& a, const Ref<User>& b) { return culture.Compare(a->username, b->username); });
    // Each update makes a new list with new cells, so nothing of an unblocked user remains.
    const ListRef blockList;
    for (const Ref<User>& user : users) {
        const DictionaryRef cell{{"data_identifier", user->userId}, {"unblock_params", ListRef{user}}};
        UserWidgetDataFactory::PopulateUserPreview(cell, user);
        blockList.Add(cell);
    }
    widgetData["block_list"] = blockList;
    listStatus.SetIsEmpty(blockList.IsEmpty());
}

const Registration blockListPopulator([](TypeRegistry& types) { types.Add<BlockListPopulator>(); });

} // namespace Pellory
