#pragma once

#include "game/common/ui/view_widget_populator.h"

namespace Pellory {

struct DiscordSetting;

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
