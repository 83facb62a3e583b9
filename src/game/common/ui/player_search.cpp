#include "game/common/ui/player_search.h"

#include "foundation/localization/localization_service.h"
#include "game/common/ui/awaited_list.h"
#include "game/core/api/user_api.h"
#include "game/core/records/other_user.h"
#include "game/core/records/user.h"
#include "game/groups/records/group.h"
#include "runtime/sort.h"
#include "runtime/text.h"

namespace Pellory {
namespace {

/// Sorts the players by name, and fills in missing crew tags. Leaves out entries without a `user`.
std::vector<Ref<OtherUser>> PrepareFoundPlayers(std::vector<Ref<OtherUser>> players) {
    std::erase_if(players, [](const Ref<OtherUser>& player) { return !player || !player->user; });
    for (const Ref<OtherUser>& player : players) {
        if (player->groupInfo && player->user->groupTag.empty())
            player->user->groupTag = player->groupInfo->groupTag;
    }
    // `Sort` takes a three-way comparison, unlike `std::sort`.
    Sort(players, [](const Ref<OtherUser>& a, const Ref<OtherUser>& b) {
        return LocalizationService::CurrentCultureInfo().Compare(a->user->username, b->user->username);
    });
    return players;
}

} // namespace

void PlayerSearch::Search(const std::string& name) {
    const Ref<Object> viewPopulator = listStatus.Owner();
    const auto searchAgain = [this, name] { Search(name); };
    const auto call = listStatus.TrackSearch(/*repeatAfterFailure=*/{viewPopulator, searchAgain});
    const auto onFound = [this, name](const Ref<OtherUsersPacket>& answer) {
        found = PrepareFoundPlayers(answer->otherUsers.Values());
        // Hides the message that nobody has this name if the player has searched without a name.
        if (found.empty() && IsBlank(name))
            listStatus.Reset();
        onChange();
    };
    // `retry` repeats the call a few times if no answer arrives. If the call fails after all, `searchAgain` can run,
    // but only when the player taps "Retry".
    UserAPI::SearchByName(name, {viewPopulator, call.OnSuccess(onFound)}, {viewPopulator, call.OnFailure()},
                          /*retry=*/true);
}

void PlayerSearch::OnNameChanged() {
    // If a message about the previous search is shown in place of players, removes it.
    if (found.empty() && !listStatus.IsUnderWay())
        Clear();
}

void PlayerSearch::Clear() {
    found.clear();
    listStatus.Reset();
    onChange();
}

} // namespace Pellory
