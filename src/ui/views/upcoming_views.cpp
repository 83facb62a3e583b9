/*
 * Tells apart addresses that have a file, addresses that are only listed as upcoming, and unknown
 * ones. The catalogue is asked first, and the list in the `UpcomingViews` asset only if it has no
 * file.
 */
#include "ui/views/upcoming_views.h"

#include "engine/assets/assets.h"
#include "engine/assets/catalogue.h"
#include "runtime/fields.h"

#include <algorithm>

namespace Nuvo {
namespace {

bool HasFile(const std::string& address) {
    const Catalogue& catalogue = Catalogue::Current();
    return !catalogue.Find(catalogue.Map(address)).empty();
}

} // namespace

Ref<UpcomingViews> UpcomingViews::Load() {
    return Assets::Get<UpcomingViews>("UpcomingViews");
}

bool UpcomingViews::Contains(const std::string& address) {
    return !HasFile(address) && std::ranges::count(Load()->addresses, address) > 0;
}

bool UpcomingViews::IsKnown(const std::string& address) {
    // `Contains` checks for the file again, but at this point only the list can make it true.
    return HasFile(address) || Contains(address);
}

ViewLayerPair UpcomingViews::StandIn() {
    return Load()->standIn;
}

void UpcomingViews::Describe(Fields<UpcomingViews>& fields) {
    fields.Add("addresses", &UpcomingViews::addresses).Add("standIn", &UpcomingViews::standIn);
}

} // namespace Nuvo
