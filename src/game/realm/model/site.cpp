/*
 * Maps a site's fields to data keys and turns a site into parameters for a navigation link.
 */
#include "game/realm/model/site.h"

#include "runtime/fields.h"

namespace Pellory {

// INITIATOR_ID selects the avatar of the user who initiated the site.
std::optional<AvatarInfo> Site::OwnerAvatarInfo() const {
    return GetAvatarInfo(RealmComponentUserAvatarTypeId::INITIATOR_ID);
}

void Site::Describe(Fields<Site>& fields) {
    fields.Inherit<RealmObject>()
        .Add("x", &Site::x)
        .Add("y", &Site::y)
        .Add("z", &Site::z)
        .Add("visibility_type", &Site::visibilityType)
        .Add("visibility_id", &Site::visibilityId);
}

// Values are text, so both ids are written as decimal numbers.
ValueDictionary SiteExtension::GetNavigationLinkParams(const Site& site) {
    return {{NAVIGATION_LINK_SITE_TYPE_KEY, SiteTypeExtensions::ToStringCached(site.GetSiteType())},
            {NAVIGATION_LINK_TARGET_ID_KEY, std::to_string(site.TargetId())},
            {NAVIGATION_LINK_TARGET_INSTANCE_ID_KEY, std::to_string(site.objectId)}};
}

} // namespace Pellory
