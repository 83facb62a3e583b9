/*
 * Checks how a scene component becomes the one instance of its type. The first read searches the
 * active components and the result is kept until that component is destroyed, when the next read
 * searches again. Clears reach an instance only if its type is registered, which the counter in
 * Hud and the surviving Sound show.
 */
#include "foundation/singletons/clear_singletons.h"
#include "foundation/singletons/singleton_behaviour.h"
#include "tests/engine/engine_fixture.h"

namespace Nuvo {
namespace {

struct Hud : SingletonBehaviour<Hud> {
    void PreSingletonInstanceClear() override { ++preClears; }

    int preClears = 0;
};

struct Sound : UnregisteredSingletonBehaviour<Sound> {};

using SingletonBehaviourTest = EngineTest;

TEST_F(SingletonBehaviourTest, FindsTheFirstActiveComponentAndSearchesAgainOnceItIsDestroyed) {
    SceneNode::Create("Hidden")->AddComponent<Hud>()->Node().SetActive(false);
    EXPECT_THROW(Hud::Instance(), NullReferenceError);

    const Ref<Hud> first = SceneNode::Create("First")->AddComponent<Hud>();
    const Ref<Hud> second = SceneNode::Create("Second")->AddComponent<Hud>();
    const Ref<Hud> third = SceneNode::Create("Third")->AddComponent<Hud>();
    EXPECT_EQ(first, Hud::TryInstance());
    second->DestroyImmediately();
    SingletonUtility::PreSingletonInstancesClearOnly();

    first->DestroyImmediately();
    EXPECT_EQ(third, Hud::TryInstance());
    SingletonUtility::PreSingletonInstancesClearOnly();
    // First and third were each the instance during one of the two passes, and second never was.
    // The Refs keep the destroyed components readable here.
    EXPECT_THAT((std::array{first->preClears, second->preClears, third->preClears}), testing::ElementsAre(1, 0, 1));
}

TEST_F(SingletonBehaviourTest, AFullClearDestroysTheNodesOfRegisteredInstancesOnly) {
    SceneNode::Create("Hud")->AddComponent<Hud>();
    SceneNode::Create("Sound")->AddComponent<Sound>();
    const Handle<SceneNode> hudNode = &Hud::Instance().Node();
    const Handle<Sound> sound = &Sound::Instance();

    // Adding this component clears nothing yet: the node lives until a frame has run.
    SceneNode::Create("Restart")->AddComponent<ClearSingletons>();
    EXPECT_TRUE(hudNode);
    RunFrames();
    EXPECT_FALSE(hudNode);
    EXPECT_EQ(Hud::TryInstance(), nullptr);
    EXPECT_EQ(sound, &Sound::Instance());
}

} // namespace
} // namespace Nuvo
