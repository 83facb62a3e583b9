#include "localserver/core/feature.h"

namespace LocalServer {
namespace {

std::vector<Feature::Share>& Shares() {
    static std::vector<Feature::Share> shares;
    return shares;
}

} // namespace

Feature::Feature(Share share) {
    Shares().push_back(share);
}

void Feature::AddAll(Game& game) {
    for (const Share share : Shares())
        share(game);
}

} // namespace LocalServer
