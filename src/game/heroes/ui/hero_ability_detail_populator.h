#pragma once

#include "game/common/ui/bubble_popover_widget_populator.h"

namespace Pellory {

struct SkillLevel;

// TODO(HeroAbilityDetailPopulator): the bubble itself.
class HeroAbilityDetailPopulator : public BubblePopoverWidgetPopulator {
public:
    static constexpr float EXPECTED_HEIGHT = 600;

    static ValueList BuildArgs(Vector3 worldPosition, bool isSkill, const std::string& abilityId, bool isLocked,
                               std::optional<int> requiredTier, const Ref<SkillLevel>& skillLevel);
    /// Above the icon and in the middle of the parent, but low enough for the bubble to fit.
    static Vector2 GetPositionAsChildView(const ViewController& parent, const RectTransform& icon);
};

} // namespace Pellory
