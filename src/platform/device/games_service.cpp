#include "platform/device/games_service.h"

namespace Engine {
namespace {

GamesService* current = nullptr;
// Its constructor makes it the current service.
GamesService defaultService;

} // namespace

GamesService::GamesService() : previous(std::exchange(current, this)) {}

GamesService::~GamesService() {
    current = previous;
}

GamesService& GamesService::Current() {
    return *current;
}

void GamesService::SignIn(const Completion<void(bool)>& onDone) {
    isSignedIn = acceptsSignIn;
    onDone(isSignedIn);
}

void GamesService::UnlockAchievement(const std::string& id, const Completion<void(bool)>& onDone) {
    unlocked.push_back(id);
    onDone(true);
}

} // namespace Engine
