#pragma once

#include "game/chat/records/mail.h"
#include "game/common/ui/view_widget_populator.h"

namespace Pellory {

/// Shows a mail, which is then read.
class AnnouncementDetailPopulator final : public ViewWidgetPopulator {
private:
    void RuntimeSetup(const ValueList& args) override { mail = args.Get(0).AsOr<Ref<Mail>>(); }
    void StartRuntimePopulating() override;

    Ref<Mail> mail;
};

} // namespace Pellory
