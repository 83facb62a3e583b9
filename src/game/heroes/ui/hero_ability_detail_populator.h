#pragma once

#include "game/common/ui/bubble_popover_widget_populator.h"

namespace Pellory {

struct SkillLevel;

/// The bubble that explains an ability of a hero: either a skill with its bonuses at each level, or a single attribute.
class HeroAbilityDetailPopulator final : public BubblePopoverWidgetPopulator {
public:
    static constexpr float EXPECTED_HEIGHT = 600;

    static ListRef BuildArgs(Vector3 worldPosition, bool isSkill, const std::string& abilityId, bool isLocked,
                             std::optional<int> requiredTier, const Ref<SkillLevel>& skillLevel);
    /// Returns the position of the bubble: above the icon and in the middle of the parent, but low enough for the
    /// bubble to fit.
    static Vector2 GetPositionAsChildView(const ViewController& parent, const RectTransform& icon);

protected:
    void RuntimeSetup(const ListRef& args) override;
    void StartRuntimePopulating() override;

private:
    void PopulateSkill();
    void PopulateAttribute();

    bool isSkill = false;
    std::string abilityId;
    bool isLocked = false;
    std::optional<int> requiredTier;
    /// Null for a skill without levels.
    Ref<SkillLevel> skillLevel;
};

} // namespace Pellory
