/*
 * Lets the player share a place from the realm as a chat link. The parent's dictionary supplies
 * the place, which is kept until the button is clicked. The click finds out which kind of place it
 * is, gets a name and an encoded link for it, and sends both in one message. A toast confirms the
 * message once it has been sent.
 */
#include "game/chat/ui/share_coordinate_child_populator.h"

#include "engine/data/type_registry.h"
#include "game/chat/model/chat_api.h"
#include "game/chat/records/chat_message.h"
#include "game/common/toasts/pellory_toast_manager.h"
#include "game/groups/model/group_service.h"
#include "game/realm/model/multi_site.h"
#include "game/realm/records/resource_node.h"
#include "game/realm/records/site.h"
#include "game/realm/records/world_pve.h"
#include "game/realm/ui/realm_link_message_parser.h"
#include "runtime/fields.h"
#include "runtime/format.h"

namespace Pellory {
namespace {

// A PvE target takes precedence over a resource node. If the one that was found has an empty
// location name, or the site has neither, the site's display name is used.
std::string PlaceNameOf(const Site& site) {
    std::string name;
    if (const Ref<WorldPve> pve = site.Pve())
        name = WorldPveExtension::GetLocationName(*pve);
    else if (const Ref<ResourceNode> node = site.GetResourceNode())
        name = ResourceNodeExtension::GetLocationName(*node);
    return name.empty() ? site.DisplayName() : name;
}

/// Sends the link to the chat of the player's crew. `format` is the pattern of the message, `name` is the name of the
/// place to which the link leads, and `tile` is its position.
void ShareLink(const std::string& format, const std::string& name, const std::string& link, RealmCoordinate tile) {
    // Captures copies, because the answer can arrive after this function has returned.
    const auto onSuccess = [name, tile](const Ref<GroupChat>&) {
        PelloryToastManager::Instance().ShowToastToPlayer(ToastType::RealmLinkSent, {name, tile.x, tile.y},
                                                          /*additionalWidgetData=*/{});
    };
    // The empty failure callback means that no toast is shown from here if sending fails.
    ChatService::ShareCoordinate(Format(format, name, link), onSuccess, /*failure=*/{});
}

} // namespace

void ShareCoordinateChildPopulator::OnBaseDictionaryChangeFromParent(const DictionaryRef& dictionary) {
    // With designer data, the context and "is_in_group" stay as they are. Otherwise both are set
    // before the base class handles the dictionary.
    if (!useDesignerData) {
        context = dictionary.Get(REALM_OBJECT_DATA_KEY);
        widgetData["is_in_group"] = GroupService::IsInGroup();
    }
    ChildWidgetPopulator::OnBaseDictionaryChangeFromParent(dictionary);
}

void ShareCoordinateChildPopulator::RuntimeInitialize() {
    AddCallback("on_share_coordinate", &ShareCoordinateChildPopulator::OnShare);
}

// Tries the kinds of place in turn. If the context is none of them, nothing is sent.
void ShareCoordinateChildPopulator::OnShare() {
    const std::string format = realmLocationMessageFormat;
    // `context` is the place to share: a site, a building with several sites, or an empty tile.
    if (const auto site = context.AsOrDefault<Ref<Site>>()) {
        ShareLink(format, PlaceNameOf(*site), parser->EncodeRealmObjectLink(*site), site->Coordinate());
    } else if (const auto building = context.AsOrDefault<Ref<MultiSite>>()) {
        // The name is delivered through a callback. The link is encoded beforehand and the rest is
        // copied, so the callback doesn't use the populator, which may be gone by then.
        const auto onName = [=, link = parser->EncodeRealmObjectLink(*building)](const std::string& name) {
            ShareLink(format, name, link, building->xyCoordinate);
        };
        MultiSiteExtension::GetBuildingName(*building, onName);
    } else if (const auto tile = context.AsOrDefault<std::optional<RealmCoordinate>>()) {
        // A bare tile has no name of its own, so the configured one stands in. With the default
        // texts the message reads "Have a look at an empty plot: " and then the link.
        ShareLink(format, emptySiteName, parser->EncodeRealmObjectLink(*tile), *tile);
    }
}

void ShareCoordinateChildPopulator::Describe(Fields<ShareCoordinateChildPopulator>& fields) {
    using Self = ShareCoordinateChildPopulator;
    // These names are what the outside uses to set the fields. "messageFormat" differs from its
    // field's name, so renaming the field doesn't affect it.
    fields.Inherit<ChildWidgetPopulator>()
        .Add("parser", &Self::parser)
        .Add("emptySiteName", &Self::emptySiteName)
        .Add("messageFormat", &Self::realmLocationMessageFormat);
}

const Registration shareCoordinateChildPopulator([](TypeRegistry& types) {
    types.Add<ShareCoordinateChildPopulator>();
});

} // namespace Pellory
