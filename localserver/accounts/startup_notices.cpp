#include "localserver/accounts/startup_notices.h"

namespace LocalServer {
namespace {

constexpr const char* lossKey = "loss";
/// The type of a startup notice that the player can dismiss.
constexpr int dismissible = 2;

const char* TextFor(Database::Loss loss) {
    return loss == Database::Loss::SinceLastStart
               ? "Your saved game was damaged. You continue from an earlier save, so the latest changes are lost."
               : "Your saved game was damaged and couldn't be repaired, so you start with a new home. The damaged file "
                 "is kept.";
}

} // namespace

void NotifyOfLostData(State& state) {
    // The highest id of the players who are notified of the loss. Players with higher ids are new, and have lost
    // nothing. If everything was lost, the first new player is notified, because they have probably played before.
    const int lastUserId = state.Document("last_ids", "user").Get("id").AsOr(1);
    state.Global()[lossKey] =
        DictionaryRef{{"time", state.Now()}, {"last_user_id", lastUserId}, {"text", TextFor(state.GetLoss())}};
}

Value StartupNoticeFor(const Player& player) {
    const Value& loss = player.state.Global().Get(lossKey);
    const bool isUnawareOfLoss =
        !loss.IsNull() && player.Id() <= loss.Get("last_user_id").As<int>() &&
        player.Saved().Get("last_logged_in").AsOrDefault<int64_t>() < loss.Get("time").As<int64_t>();
    return isUnawareOfLoss ? Value(DictionaryRef{{"type", dismissible}, {"text", loss.Get("text")}})
                           : player.state.Global().Get("startup_notice");
}

} // namespace LocalServer
