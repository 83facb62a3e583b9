#pragma once

#include "engine/math/rect.h"
#include "foundation/pools/poolable_ui_object.h"
#include "game/realm/ui/realm_link_message_parser.h"

namespace Engine {
class Text;
}

namespace Nuvo {
class ObjectPool;
}

namespace Pellory {

struct SiteConfig;

/// A button that lies over the coordinates of a place in a text. Tapping it takes the player to that place.
class RealmLink : public PoolableUIObject {
public:
    static std::string RealmCoordinateLabelText(RealmCoordinate tile);

    const RealmLinkTarget& Target() const { return target; }
    void SetRealmCoordinate(RealmLinkTarget value);
    void OnGoToRealmLocation();

    static void Describe(Fields<RealmLink>& fields);

private:
    /// Shows the coordinates of the place. If it is null, the button is invisible, and the player sees the text beneath
    /// it.
    Handle<Text> label;
    Ref<SiteConfig> siteConfig;
    RealmLinkTarget target;
};

/// Texts, such as chat messages, can contain links to places in the city. This component lays a `RealmLink` over each
/// of them. The template `Links` from `data/kit/` adds the component to a text.
class RealmLinkFormatter : public Component {
public:
    static void Describe(Fields<RealmLinkFormatter>& fields);

protected:
    void OnStart() override;

private:
    void FormatRealmLinksRPC();
    Routine FormatNextFrame();
    void FormatRealmLinks();
    void PlaceOverText(RealmLink& button, Rect textRect) const;

    Handle<Text> textComponent;
    Handle<ObjectPool> realmLinkPool;
    std::vector<Handle<RealmLink>> realmLinks;
};

} // namespace Pellory
