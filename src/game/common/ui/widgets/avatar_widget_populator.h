#pragma once

#include "ui/widgets/child_widget_populator.h"
#include "ui/widgets/widget_data_key.h"

namespace Pellory {

struct AvatarCounterUnit;

/// Turns the "avatar_id" that the parent populator provides into the addresses of two pictures. The pictures are hidden
/// if there is no such avatar.
class AbstractAvatarWidgetPopulator : public ChildWidgetPopulator {
public:
    static constexpr const char* AVATAR_ID_DATA_KEY = "avatar_id";

    void OnBaseDictionaryChangeFromParent(const DictionaryRef& dictionary) override;
    void UpdateAvatar(int avatarId);

    static void Describe(Fields<AbstractAvatarWidgetPopulator>& fields);

protected:
    struct Pictures {
        std::string foreground;
        std::string background;
    };

    virtual Pictures PicturesOf(const AvatarCounterUnit& avatar) const = 0;
    virtual void CopyAdditionalDataFrom(const DictionaryRef& /*dictionary*/) {}

    int currentAvatarId = 0;

private:
    void ShowAvatar(const Ref<AvatarCounterUnit>& avatar);

    WidgetDataKey isEnabledKey = "is_enabled";
    WidgetDataKey foregroundImageAddressKey = "foreground_image_address";
    WidgetDataKey backgroundImageAddressKey = "background_image_address";
};

/// Shows the face of a player's avatar. The kit's tag `Avatar` contains this populator.
class AvatarWidgetPopulator : public AbstractAvatarWidgetPopulator {
public:
    static constexpr const char* CONTEXT_DATA_KEY = "context";
    static constexpr const char* IS_SELECTED_DATA_KEY = "is_selected";

    /// Creates the widget data of an avatar. If the player taps it, the callback receives `avatarId` and `context`.
    static DictionaryRef PopulateWidgetData(int avatarId, const Value& context = {}, std::optional<bool> selected = {});

    static void Describe(Fields<AvatarWidgetPopulator>& fields);

private:
    Pictures PicturesOf(const AvatarCounterUnit& avatar) const override;
    void CopyAdditionalDataFrom(const DictionaryRef& dictionary) override;

    std::string avatarClickedParamsKey = "avatar_clicked_params";
};

class HalfBodyAvatarWidgetPopulator : public AbstractAvatarWidgetPopulator {
public:
    static constexpr const char* AVATAR_FILE_HALF_BODY_SUFFIX = "_Half";

    static DictionaryRef PopulateWidgetData(int avatarId) { return {{AVATAR_ID_DATA_KEY, avatarId}}; }

private:
    Pictures PicturesOf(const AvatarCounterUnit& avatar) const override;
};

} // namespace Pellory
