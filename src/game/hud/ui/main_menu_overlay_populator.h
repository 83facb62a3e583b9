#pragma once

#include "game/services/ui/view_widget_populator.h"

namespace Pellory {

struct DiscordSetting;

class ForumUtility {
public:
    /// In the browser, signed in as the player; or else an alert says that there is no forum.
    static void OpenForum();
};

/// The menu behind the toolbar's last button. Most of its buttons have populators of their own.
class MainMenuOverlayPopulator final : public ViewWidgetPopulator {
public:
    static void Describe(Fields<MainMenuOverlayPopulator>& fields);

private:
    void RuntimeInitialize() override { SharedInitialize(); }
    void DesignerInitialize() override { SharedInitialize(); }
    void StartRuntimePopulating() override;

    void SharedInitialize();

    Ref<DiscordSetting> discordSetting;
};

} // namespace Pellory
