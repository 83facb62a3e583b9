/*
 * Turns an avatar's id into the picture addresses that its widgets show. When the parent's
 * dictionary changes, `UpdateAvatar` looks the id up in the inventory, and `ShowAvatar` writes a
 * flag and two addresses into `widgetData`. The subclasses choose the pictures in `PicturesOf`,
 * and the one for faces also adds the parameters for a tap. The parent's data is passed on last.
 */
#include "game/common/ui/widgets/avatar_widget_populator.h"

#include "engine/data/type_registry.h"
#include "game/inventory/model/inventory_service.h"
#include "runtime/fields.h"

namespace Pellory {
namespace {

Value NullIfEmpty(const std::string& address) {
    return address.empty() ? Value() : Value(address);
}

/// Returns the address of the foreground or background of a half-body avatar. If the tables don't define it, derives it
/// from `faceAddress`, the address of the same part of the normal avatar.
std::string HalfBodyAddress(const std::string& halfBodyAddress, const std::string& faceAddress) {
    // For example, an empty half-body address and the face address "hero" give "hero_Half". If
    // both are empty, the result stays empty instead of becoming a bare suffix, and `ShowAvatar`
    // stores null.
    if (!halfBodyAddress.empty() || faceAddress.empty())
        return halfBodyAddress;
    return faceAddress + HalfBodyAvatarWidgetPopulator::AVATAR_FILE_HALF_BODY_SUFFIX;
}

} // namespace

void AbstractAvatarWidgetPopulator::OnBaseDictionaryChangeFromParent(const DictionaryRef& dictionary) {
    // Previews have their own sample data.
    if (useDesignerData)
        return;
    const std::optional<int> avatarId = dictionary.Get(AVATAR_ID_DATA_KEY).TryAs<int>();
    // Without an id, the function ends here: the parent's data isn't passed on, and
    // `currentAvatarId` keeps its last value.
    if (!avatarId)
        return ShowAvatar(nullptr);
    // Must come before `CopyAdditionalDataFrom`, which reads `currentAvatarId`.
    UpdateAvatar(*avatarId);
    CopyAdditionalDataFrom(dictionary);
    // Passes on the parent's data to the widgets, together with the data of the avatar.
    ChildWidgetPopulator::OnBaseDictionaryChangeFromParent(dictionary);
}

void AbstractAvatarWidgetPopulator::UpdateAvatar(int avatarId) {
    currentAvatarId = avatarId;
    ShowAvatar(InventoryService::GetItem(avatarId).As<AvatarCounterUnit>());
}

void AbstractAvatarWidgetPopulator::Describe(Fields<AbstractAvatarWidgetPopulator>& fields) {
    // The names "foregroundKey" and "backgroundKey" are shorter than the members they set.
    fields.Inherit<ChildWidgetPopulator>()
        .Add("isEnabledKey", &AbstractAvatarWidgetPopulator::isEnabledKey)
        .Add("foregroundKey", &AbstractAvatarWidgetPopulator::foregroundImageAddressKey)
        .Add("backgroundKey", &AbstractAvatarWidgetPopulator::backgroundImageAddressKey);
}

void AbstractAvatarWidgetPopulator::ShowAvatar(const Ref<AvatarCounterUnit>& avatar) {
    // For a null avatar, both addresses are empty. Writing them as null also removes the pictures
    // of the avatar shown before.
    const Pictures pictures = avatar ? PicturesOf(*avatar) : Pictures();
    widgetData[isEnabledKey.keyAsString] = avatar != nullptr;
    widgetData[foregroundImageAddressKey.keyAsString] = NullIfEmpty(pictures.foreground);
    widgetData[backgroundImageAddressKey.keyAsString] = NullIfEmpty(pictures.background);
    SetDirty();
}

DictionaryRef AvatarWidgetPopulator::PopulateWidgetData(int avatarId, const Value& context,
                                                        std::optional<bool> selected) {
    const DictionaryRef data{{AVATAR_ID_DATA_KEY, avatarId}};
    // When the player taps the avatar, the callback receives `context` after the avatar's id.
    if (!context.IsNull())
        data[CONTEXT_DATA_KEY] = context;
    // Without a value the key is left out, which isn't the same as storing false.
    if (selected)
        data[IS_SELECTED_DATA_KEY] = *selected;
    return data;
}

void AvatarWidgetPopulator::Describe(Fields<AvatarWidgetPopulator>& fields) {
    fields.Inherit<AbstractAvatarWidgetPopulator>().Add("clickedParamsKey",
                                                        &AvatarWidgetPopulator::avatarClickedParamsKey);
}

AvatarWidgetPopulator::Pictures AvatarWidgetPopulator::PicturesOf(const AvatarCounterUnit& avatar) const {
    return {avatar.foregroundAsset, avatar.backgroundAsset};
}

void AvatarWidgetPopulator::CopyAdditionalDataFrom(const DictionaryRef& dictionary) {
    // An empty key turns this off. Otherwise, avatar 7 with the context "x" gives the list [7,
    // "x"].
    if (!avatarClickedParamsKey.empty())
        widgetData[avatarClickedParamsKey] = ListRef{currentAvatarId, dictionary.Get(CONTEXT_DATA_KEY)};
}

HalfBodyAvatarWidgetPopulator::Pictures
HalfBodyAvatarWidgetPopulator::PicturesOf(const AvatarCounterUnit& avatar) const {
    // Each part falls back on its own, so a defined foreground can be combined with a derived
    // background.
    return {HalfBodyAddress(avatar.halfBodyForegroundAsset, avatar.foregroundAsset),
            HalfBodyAddress(avatar.halfBodyBackgroundAsset, avatar.backgroundAsset)};
}

const Registration avatarWidgetPopulator([](TypeRegistry& types) {
    types.Add<AvatarWidgetPopulator>().Add<HalfBodyAvatarWidgetPopulator>();
});

} // namespace Pellory
