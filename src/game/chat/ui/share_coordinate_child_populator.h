#pragma once

#include "foundation/localization/localized_string.h"
#include "ui/widgets/child_widget_populator.h"

namespace Pellory {

class RealmLinkMessageParser;

/// Sends a link to a place in the city to the chat of the player's crew. The XML tag `ShareCoordinate` creates a
/// button with this populator.
class ShareCoordinateChildPopulator final : public ChildWidgetPopulator {
public:
    static constexpr const char* REALM_OBJECT_DATA_KEY = "realm_object";

    /// Returns the widget data that a view must provide for the share button. `place` is a `Site`, a `MultiSite` or a
    /// `RealmCoordinate`.
    static DictionaryRef Populate(const Value& place) { return {{REALM_OBJECT_DATA_KEY, place}}; }

    void OnBaseDictionaryChangeFromParent(const DictionaryRef& dictionary) override;

    static void Describe(Fields<ShareCoordinateChildPopulator>& fields);

protected:
    void RuntimeInitialize() override;

private:
    void OnShare();

    Ref<RealmLinkMessageParser> parser;
    LocalizedString emptySiteName = "an empty plot";
    /// {0} is the place's name, and {1} the link.
    LocalizedString realmLocationMessageFormat = "Have a look at {0}: {1}";
    Value context;
};

} // namespace Pellory
