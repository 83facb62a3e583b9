/*
 * Keeps an inbox of notices for each player, split into categories that are numbered and trimmed
 * separately. Notify saves a notice and pushes it at once, and clients that missed some fetch them
 * with Poll, which compares ids in each category. How far a player has looked is saved apart from
 * the notices and sent along with each poll. Dropping an old notice can also release the battle
 * report that it refers to.
 */
#include "localserver/chat/notices.h"

#include "localserver/core/feature.h"
#include "localserver/realm/battle_reports.h"
#include "runtime/format.h"

#include <algorithm>

namespace LocalServer {
namespace {

constexpr const char* noticesKey = "notices_map";
constexpr const char* lastIdsKey = "notices_last_id_map";
constexpr const char* lastViewedIdsKey = "notices_last_viewed_id_map";

// The numbers 0, 1 and 2 are keys in the saved maps and come from clients in SetViewed, so their
// order must not change.
enum class Category { Default, Combat, Ally };

Category CategoryOf(NoticeType type) {
    switch (type) {
    // Clients show these in one list, the reports.
    case NoticeType::Combat:
    case NoticeType::Gathering:
    case NoticeType::Dumping: return Category::Combat;
    case NoticeType::AllySold:
    case NoticeType::AllyHired:
    case NoticeType::AllyDropped: return Category::Ally;
    default: return Category::Default;
    }
}

void Poll(Call& call, const Player& player) {
    const auto lastIds = call.Parsed<DictionaryRef>(lastIdsKey);
    const DictionaryRef newNotices = DictionaryAt(call.answer, noticesKey);
    for (const auto& [category, notices] : player.Rows(noticesKey)) {
        // A category that the client doesn't mention counts as 0, so all its notices are sent.
        // With a last id of 4, notices 3 and 4 are skipped and 5 is sent.
        const int lastId = lastIds.Get(category).AsOr(0);
        for (const Value& notice : notices.AsList()) {
            if (notice.Get("id").As<int>() > lastId)
                ListAt(newNotices, category).Add(notice);
        }
    }
    call.answer[lastViewedIdsKey] = player.Rows(lastViewedIdsKey);
}

/// Adds the player's notices to the answer to a login. If they arrived later, clients would treat them as new.
void AddNoticesToLogin(Call& call) {
    DictionaryAt(call.answer, "game_state")[noticesKey] = call.Caller().Rows(noticesKey);
}

void SetViewed(Call& call, const Player& player) {
    const int category = call.Int("category");
    // Ally is the last category. If another one is added after it, this limit must move too.
    if (category < 0 || category > static_cast<int>(Category::Ally))
        Call::RefuseParameter("category");
    Value& lastViewedId = player.Rows(lastViewedIdsKey)[ToText(category)];
    // The mark never goes back: if 12 is saved and a late call brings 9, it stays 12.
    lastViewedId = std::max(lastViewedId.AsOr(0), call.Int("last_viewed_id"));
}

const Feature feature([](Game& game) {
    game.AddChannel("game/subscribe/notices/");
    game.AddMember({.key = lastViewedIdsKey});
    game.OnLogin(AddNoticesToLogin);
    game.AddCall("game/poll/notices/", Poll);
    game.AddCall("game/message/set_notices_last_viewed_id/", SetViewed);
});

} // namespace

void Notify(const Player& player, NoticeType type, const DictionaryRef& data) {
    const Category category = CategoryOf(type);
    const std::string key = ToText(static_cast<int>(category));
    // Each category of notices has its own ids, without gaps. If an id were missing, the client would think that it has
    // missed a notice, and poll for it.
    Value& lastId = player.Rows(lastIdsKey)[key];
    // The counter is saved apart from the notices, so trimming the list doesn't affect the next
    // id.
    lastId = lastId.AsOr(0) + 1;
    const DictionaryRef notice{
        {"id", lastId}, {"type", type}, {"category", category}, {"data", data}, {"timestamp", player.Now()}};
    std::vector<Value>& notices = ListAt(player.Rows(noticesKey), key).Items();
    notices.push_back(notice);
    while (notices.size() > noticesKept) {
        // The report's id is read before the notice is erased. The erasing comes before the check
        // for use, because until then IsNotifiedOf would still find this notice.
        const auto reportId = notices.front().Get("data").Get(reportIdKey).TryAs<int64_t>();
        notices.erase(notices.begin());
        if (reportId)
            ForgetReportIfUnused(player.state, *reportId);
    }
    player.state.Push({.channel = "game/subscribe/notices/", .userId = player.Id()},
                      {{noticesKey, DictionaryRef{{key, ListRef{notice}}}}});
}

bool IsNotifiedOf(const Player& player, int64_t reportId) {
    // Searches only the Combat category. A player without notices there gets an empty list, and so
    // false.
    const auto notices = player.Rows(noticesKey).Get(ToText(static_cast<int>(Category::Combat))).AsOrDefault<ListRef>();
    return std::ranges::any_of(
        notices, [&](const Value& notice) { return notice.Get("data").Get(reportIdKey) == Value(reportId); });
}

} // namespace LocalServer
