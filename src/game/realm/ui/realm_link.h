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

/// Lies over a place that a text names, and leads there when it is tapped.
class RealmLink : public PoolableUIObject {
public:
    static std::string RealmCoordinateLabelText(RealmCoordinate tile);

    const RealmLinkTarget& Target() const { return target; }
    void SetRealmCoordinate(RealmLinkTarget value);
    void OnGoToRealmLocation();

    static void Describe(Fields<RealmLink>& fields);

private:
    /// Without one, the text beneath shows.
    Handle<Text> label;
    Ref<SiteConfig> siteConfig;
    RealmLinkTarget target;
};

/// Keeps a `RealmLink` over each such link of a label; the kit's `Links` brings one.
class RealmLinkFormatter : public Component {
public:
    static void Describe(Fields<RealmLinkFormatter>& fields);

protected:
    void OnStart() override;

private:
    void FormatRealmLinksRPC();
    Routine FormatNextFrame();
    void FormatRealmLinks();
    void Place(RealmLink& overlay, Rect textRect) const;

    Handle<Text> textComponent;
    Handle<ObjectPool> realmLinkPool;
    std::vector<Handle<RealmLink>> realmLinks;
};

} // namespace Pellory
