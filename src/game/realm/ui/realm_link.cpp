#include "game/realm/ui/realm_link.h"

#include "engine/canvas/rect_transform.h"
#include "engine/data/type_registry.h"
#include "engine/text/text.h"
#include "foundation/pools/object_pool.h"
#include "game/common/ui/widgets/rich_text_links.h"
#include "game/realm/model/realm_service.h"
#include "game/realm/ui/site_config.h"
#include "runtime/fields.h"
#include "ui/views/view_manager.h"

namespace Pellory {
namespace {

/// The area that can be tapped reaches this far below and above the text.
constexpr float marginBelow = 3;
constexpr float marginAbove = 1;

} // namespace

std::string RealmLink::RealmCoordinateLabelText(RealmCoordinate tile) {
    return Format("X:{0} Y:{1}", tile.x, tile.y);
}

void RealmLink::SetRealmCoordinate(RealmLinkTarget value) {
    target = value;
    if (label)
        label->SetText(RealmCoordinateLabelText(target.tile));
}

void RealmLink::OnGoToRealmLocation() {
    const auto [tile, z] = target;
    if (tile.x < 0 || tile.y < 0)
        return;
    ViewManager::Instance().DismissAllNavigableViews();
    const bool isForWholeTile = z < 0;
    if (isForWholeTile)
        RealmService::OpenMenuForRealmLocation(tile.x, tile.y);
    else // `siteConfig` says which view is the menu of a site.
        RealmService::OpenMenuForRealmLocation(tile.x, tile.y, z, siteConfig);
}

void RealmLink::Describe(Fields<RealmLink>& fields) {
    fields.Inherit<PoolableUIObject>().Add("label", &RealmLink::label).Add("siteConfig", &RealmLink::siteConfig);
}

void RealmLinkFormatter::Describe(Fields<RealmLinkFormatter>& fields) {
    fields.Add("text", &RealmLinkFormatter::textComponent).Add("pool", &RealmLinkFormatter::realmLinkPool);
}

void RealmLinkFormatter::OnStart() {
    textComponent->onPreRender.Add({this, &RealmLinkFormatter::FormatRealmLinksRPC});
    FormatRealmLinksRPC();
}

void RealmLinkFormatter::FormatRealmLinksRPC() {
    // Waits until the next frame, because the scene must not change while it is being drawn.
    if (Node().IsActiveInHierarchy())
        StartRoutine(FormatNextFrame());
}

Routine RealmLinkFormatter::FormatNextFrame() {
    co_await NextFrame();
    FormatRealmLinks();
}

void RealmLinkFormatter::FormatRealmLinks() {
    // Lays buttons over the links to places in the city. Existing buttons are reused, and those that are left over go
    // back to the pool.
    size_t usedCount = 0;
    for (const auto& [id, rect] : RichTextLinkUtility::GetLinkRects(textComponent->Layout())) {
        const std::optional<RealmLinkTarget> target = RealmLinkMessageParser::TryParseRealmLink(id);
        if (!target)
            continue;
        if (usedCount == realmLinks.size()) {
            const Handle<RealmLink> spawned = realmLinkPool->Spawn<RealmLink>();
            if (!spawned)
                break;
            realmLinks.push_back(spawned);
        }
        RealmLink& button = *realmLinks[usedCount++];
        PlaceOverText(button, rect);
        button.SetRealmCoordinate(*target);
    }
    for (; realmLinks.size() > usedCount; realmLinks.pop_back())
        realmLinks.back()->Despawn();
}

void RealmLinkFormatter::PlaceOverText(RealmLink& button, Rect textRect) const {
    RectTransform& rect = button.GetRectTransform();
    rect.SetPivot({});
    rect.SetSizeDelta({textRect.width, textRect.height + marginBelow + marginAbove});
    button.Node().SetPosition(textComponent->Node().TransformPoint({textRect.x, textRect.y - marginBelow, 0}));
}

const Registration realmLink([](TypeRegistry& types) {
    types.Add<RealmLinkFormatter>().Add<RealmLink>().Method("OnGoToRealmLocation", &RealmLink::OnGoToRealmLocation);
});

} // namespace Pellory
