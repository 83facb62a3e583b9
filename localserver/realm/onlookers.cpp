#include "localserver/realm/onlookers.h"

#include "localserver/groups/crews.h"
#include "localserver/realm/marches.h"

#include <algorithm>

namespace LocalServer {
namespace {

std::optional<int64_t> TargetUserOf(const ValueDictionary& record) {
    constexpr size_t placeInActivity = 2;
    if (record.Get("description").IsNull())
        return std::nullopt;
    return record.At("object_type") == Value(marchType)
               ? DetailOf(record, Detail::TargetUserId)
               : TryParse<int64_t>(Split(record.At("description").AsText(), ",").at(placeInActivity));
}

} // namespace

std::vector<int> PlayersConcerned(State& state, const Value& record) {
    if (!record.IsDictionary() || record.Get("owner_user_id").IsNull())
        return {};
    std::vector<int> concerned;
    const auto add = [&](const Player& player) {
        if (state.IsConnected(player.Id()) && std::ranges::count(concerned, player.Id()) == 0)
            concerned.push_back(player.Id());
    };
    const auto target = TargetUserOf(record.AsDictionary());
    if (target)
        add({state, static_cast<int>(*target)});
    if (record.Get("level") != Value(rallyLevel) || record.Get("object_type") == Value(SiteType::Home))
        return concerned;
    for (const Player& mate : CrewmatesOf(OwnerOf(state, record.AsDictionary())))
        add(mate);
    for (const Player& mate : target ? CrewmatesOf({state, static_cast<int>(*target)}) : std::vector<Player>())
        add(mate);
    return concerned;
}

} // namespace LocalServer
