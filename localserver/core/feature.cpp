/*
 * Collects registration functions as `Feature` objects are constructed, and runs them on a game
 * later.
 */
#include "localserver/core/feature.h"

namespace LocalServer {
namespace {

// The static is constructed at its first use, so the initialization order of source files doesn't
// matter.
std::vector<Feature::Registration>& Registrations() {
    static std::vector<Feature::Registration> registrations;
    return registrations;
}

} // namespace

Feature::Feature(Registration registration) {
    Registrations().push_back(registration);
}

void Feature::AddAll(Game& game) {
    for (const Registration registration : Registrations())
        registration(game);
}

} // namespace LocalServer
