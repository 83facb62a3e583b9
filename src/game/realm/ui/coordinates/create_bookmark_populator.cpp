/*
 * Lets the player name a bookmark for a tile, and sends it to the server. The arguments give the
 * tile, the type and a default name, and the text callback keeps the latest input for `OnSave`.
 * The view closes when the server has accepted the bookmark.
 */
#include "game/realm/ui/coordinates/create_bookmark_populator.h"

#include "engine/data/type_registry.h"
#include "game/common/player_facing_errors.h"
#include "game/core/stores/config_store.h"
#include "game/realm/model/calls/world_api.h"
#include "game/realm/model/realm_store.h"
#include "runtime/text.h"

namespace Pellory {

void CreateBookmarkPopulator::RuntimeInitialize() {
    AddCallback("on_create_bookmark", &CreateBookmarkPopulator::OnSave);
    // Trimming makes input of nothing but spaces count as empty, so `OnSave` falls back to the
    // default name.
    AddCallback("on_value_changed", [this](const Value& text) { inputText = Trim(text.AsOrDefault<std::string>()); });
}

void CreateBookmarkPopulator::RuntimeSetup(const ListRef& args) {
    Value name;
    ReadArguments(args, realmCoordinate, bookmarkType, name);
    defaultName = name.AsOrDefault<std::string>();
}

void CreateBookmarkPopulator::StartRuntimePopulating() {
    widgetData["saved_pin_amount"] = RealmStore::Instance().bookmarks.Count();
    widgetData["max_pin_amount"] = ConfigStore::Config().maxBookmarkSlots;
    // The default name is passed as a placeholder and not as input, so `inputText` stays empty
    // until the player types.
    widgetData["placeholder_text"] = defaultName;
    SetDirty();
}

void CreateBookmarkPopulator::OnSave() {
    // This doesn't check whether the player can have another bookmark, because the server does.
    WorldAPI::CreateBookmark(realmCoordinate.x, realmCoordinate.y, inputText.empty() ? defaultName : inputText,
                             bookmarkType, {this, [this](const Ref<BookmarksPacket>&) { DismissView(); }},
                             GetPlayerFacingFailureCallback(), /*retry=*/false);
}

const Registration createBookmarkPopulator([](TypeRegistry& types) { types.Add<CreateBookmarkPopulator>(); });

} // namespace Pellory
