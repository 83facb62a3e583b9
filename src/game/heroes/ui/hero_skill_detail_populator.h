#pragma once

#include "game/common/ui/view_widget_populator.h"

namespace Pellory {

struct Skill;

/// Explains one skill. If the skill has a chance to trigger in battle, this is shown, too.
class HeroSkillDetailPopulator final : public ViewWidgetPopulator {
public:
    static ListRef BuildArgs(const Ref<Skill>& skill);

protected:
    void RuntimeSetup(const ListRef& args) override;
    void StartRuntimePopulating() override;

private:
    Ref<Skill> skill;
};

} // namespace Pellory
