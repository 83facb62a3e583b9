#include "game/heroes/ui/hero_ability_detail_populator.h"

#include "engine/canvas/rect_transform.h"
#include "game/heroes/records/skill.h"
#include "ui/views/view_controller.h"

namespace Pellory {

ValueList HeroAbilityDetailPopulator::BuildArgs(Vector3 worldPosition, bool isSkill, const std::string& abilityId,
                                                bool isLocked, std::optional<int> requiredTier,
                                                const Ref<SkillLevel>& skillLevel) {
    return {worldPosition, isSkill, abilityId, isLocked, requiredTier, skillLevel};
}

Vector2 HeroAbilityDetailPopulator::GetPositionAsChildView(const ViewController& parent, const RectTransform& icon) {
    const Rect bounds = parent.GetComponent<RectTransform>()->LocalRect();
    const Vector2 position = BubblePopoverWidgetPopulator::GetPositionAsChildView(
        parent, icon.Node().Position(), {0, bounds.Min().y}, {0, bounds.Max().y - EXPECTED_HEIGHT});
    return {position.x, position.y + icon.LocalRect().height / 2};
}

} // namespace Pellory
