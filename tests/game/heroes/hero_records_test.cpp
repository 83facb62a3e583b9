/*
 * Tests how hero records take in server JSON and what the helper classes read from them. The tests
 * build records with FromJson or by setting fields, call the curve or an extension directly, and
 * compare plain values. The curve tests share one three-level curve, which each of them builds
 * anew because an update changes it in place.
 */
#include "game/heroes/model/hero_extension.h"
#include "game/heroes/model/user_hero_extension.h"
#include "game/heroes/records/hero.h"
#include "game/heroes/records/hero_level_curve.h"
#include "game/heroes/records/skill_attribute.h"
#include "game/heroes/records/user_hero.h"
#include "runtime/fields.h"
#include "tests/game/harness/writable.h"
#include "tests/support/log_capture.h"

#include <gmock/gmock.h>

namespace Pellory {
namespace {

using testing::ElementsAre;

Ref<HeroLevelCurve> ThreeLevels() {
    return FromJson<Ref<HeroLevelCurve>>(R"({"level_curve_id": 1, "levels": {
        "1": {"level": 1, "experience_required": 50, "active": true},
        "2": {"level": 2, "experience_required": 100, "active": true},
        "3": {"level": 3, "experience_required": 300, "active": true}}})");
}

TEST(HeroLevelCurve, BracketsAnExperienceTotal) {
    const Ref<HeroLevelCurve> curve = ThreeLevels();
    const auto& levels = *curve->levels;
    // A range lists the upper id and level, then the lower ones. With thresholds 50, 100 and 300,
    // a total of 10 is short of level 1, so there is no lower level. A total equal to a threshold
    // has reached it: 100 lies between levels 2 and 3, and 300 leaves nothing above.
    EXPECT_EQ(curve->GetLevelRangeForExperience(10), (HeroLevelRange{1, levels.At(1), 0, nullptr}));
    EXPECT_EQ(curve->GetLevelRangeForExperience(99), (HeroLevelRange{2, levels.At(2), 1, levels.At(1)}));
    EXPECT_EQ(curve->GetLevelRangeForExperience(100), (HeroLevelRange{3, levels.At(3), 2, levels.At(2)}));
    EXPECT_EQ(curve->GetLevelRangeForExperience(300), HeroLevelRange::Empty());
}

TEST(HeroLevelCurve, AnUpdateReplacesActiveLevelsAndRemovesInactiveOnes) {
    const Ref<HeroLevelCurve> curve = ThreeLevels();
    // Level 1 is not mentioned and stays, the inactive level 3 goes, and level 4 is added although
    // it names no experience.
    Writable(*curve).ApplyPartialUpdate(FromJson<Ref<HeroLevelCurve>>(R"({"level_curve_id": 1, "levels": {
        "2": {"experience_required": 120, "active": true}, "3": {"active": false}, "4": {"active": true}}})"));
    EXPECT_THAT(curve->levels->Keys(), ElementsAre(1, 2, 4));
    EXPECT_EQ(curve->levels->At(2)->experienceRequired, 120);

    LogCapture log;
    // The null update is ignored silently, so the single warning comes from the update without
    // levels.
    Writable(*curve).ApplyPartialUpdate(nullptr);
    Writable(*curve).ApplyPartialUpdate(FromJson<Ref<HeroLevelCurve>>(R"({"level_curve_id": 7})"));
    EXPECT_THAT(log.TakeWarnings(), ElementsAre(testing::HasSubstr("levelCurveId 7 has no levels")));
    EXPECT_EQ(curve->levels->Count(), 3);
}

TEST(HeroExtension, ReadsStyleKeysAsTheServerSpellsThem) {
    // The three d's are part of the key, and correcting them would break the lookup. A number
    // under shard_address reads as no address.
    const auto hero = FromJson<Hero>(R"({"style": {"background_adddress": "Sky", "shard_address": 5}})");
    EXPECT_EQ(HeroExtension::GetBackgroundAsset(hero), "Sky");
    EXPECT_EQ(HeroExtension::GetPinAsset(hero), "");
    EXPECT_EQ(HeroExtension::GetShardAddress(hero), std::nullopt);
}

TEST(UserHeroExtension, ARelicSlotIsOneBitOfAHiredHero) {
    UserHero hero;
    // Slot n is bit n - 1, so 0b101 fills slots 1 and 3. INT32_MIN also sets bit 31, so slot 32
    // shows that the range is checked and not just the bit.
    hero.relicsFilled = INT32_MIN | 0b101;
    EXPECT_FALSE(UserHeroExtension::IsRelicSlotFilled(hero, 1));
    hero.active = true;
    for (const int slot : {0, 1, 2, 3, 32, 33})
        EXPECT_EQ(UserHeroExtension::IsRelicSlotFilled(hero, slot), slot == 1 || slot == 3) << slot;
}

TEST(UserHeroExtension, ProgressIsZeroWithoutALevelToReach) {
    auto hero = FromJson<UserHero>(R"({"experience": 1250, "level_experience_start": 1000})");
    EXPECT_EQ(UserHeroExtension::GetExperienceProgressPercentage(hero), 0);
    hero.levelExperienceEnd = 1000;
    EXPECT_EQ(UserHeroExtension::GetExperienceProgressPercentage(hero), 0);
    // (1250 - 1000) / (2000 - 1000) is 0.25: the result is a fraction, not a number out of 100.
    hero.levelExperienceEnd = 2000;
    EXPECT_EQ(UserHeroExtension::GetExperienceProgressPercentage(hero), 0.25f);
}

TEST(UserHeroExtension, APreviewIsRaisedAndLosesOnlyItsUnlock) {
    const auto hero =
        FromJson<UserHero>(R"({"unlocked": true, "hero_tier": 1, "hero_rank": 2, "level": 3, "shards": 9})");
    const auto expected = FromJson<UserHero>(R"({"hero_tier": 2, "hero_rank": 4, "level": 6, "shards": 9})");
    EXPECT_EQ(ToValue(UserHeroExtension::CopyWithOffset(hero, /*tierOffset=*/1, /*rankOffset=*/2, /*levelOffset=*/3)),
              ToValue(expected));
}

TEST(SkillAttributeExtension, AnAttributeAimedAtTheTargetIsBookedToTheOpponent) {
    auto attribute = FromJson<SkillAttribute>(R"({"affected_hero_scope": "target", "source": 2})");
    EXPECT_EQ(static_cast<int>(SkillAttributeExtension::GetSourceType(attribute)), 2006);
    EXPECT_FALSE(SkillAttributeExtension::IsValidSkillAttribute(attribute));

    attribute.affectedHeroScope = HeroScope::ACTING;
    // The second argument narrows the check to one source type. A trigger chance curve makes the
    // attribute invalid even without it.
    EXPECT_TRUE(SkillAttributeExtension::IsValidSkillAttribute(attribute, AttributeSourceType::SOURCE_TYPE_HERO));
    EXPECT_FALSE(SkillAttributeExtension::IsValidSkillAttribute(attribute, AttributeSourceType::SOURCE_TYPE_SIMPLE));
    attribute.triggerChanceCurveId = 4;
    EXPECT_FALSE(SkillAttributeExtension::IsValidSkillAttribute(attribute));
}

} // namespace
} // namespace Pellory
