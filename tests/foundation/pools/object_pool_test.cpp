#include "engine/assets/assets.h"
#include "engine/assets/load_pace.h"
#include "engine/canvas/canvas_group.h"
#include "engine/data/type_registry.h"
#include "foundation/foundation_registration.h"
#include "foundation/pools/object_pool.h"
#include "foundation/pools/poolable_object.h"
#include "foundation/pools/poolable_ui_object.h"
#include "runtime/format.h"
#include "tests/engine/data_fixture.h"
#include "tests/support/log_capture.h"

namespace Nuvo {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

struct PoolListener : Component, IPoolableLifecycleListener {
    void OnInstantiated() override { heard += "made "; }
    void OnSpawned() override { heard += "out "; }
    void OnDespawned() override { heard += "back "; }
    void OnBeforeDestroy() override { heard += "gone"; }

    std::string heard;
};

struct ObjectPoolTest : DataTest {
    ObjectPoolTest() {
        RegisterFoundationTypes(TypeRegistry::Instance().Add<PoolListener>().Add<RectTransform>().Add<CanvasGroup>());
        WriteData("views/test/coin.xml", R"(
            <Node position="1 2 0">
              <PoolableObject objectType="coin"/><PoolListener/>
              <Node name="Glint" active="false"><PoolListener/></Node>
            </Node>)");
        WriteData("views/test/pin.xml", R"(<Node><PoolableUIObject objectType="pin"/></Node>)");
        WriteData("views/test/untyped.xml", "<Node><PoolableObject/></Node>");
        WriteData("views/test/rock.xml", "<Node/>");
    }

    Handle<ObjectPool> NewPool(std::string_view attributes) {
        WriteData("views/test/pool.xml", Format("<Node><ObjectPool {0}/></Node>", attributes));
        return Assets::Instantiate("Test/Pool")->GetComponent<ObjectPool>();
    }

    LogCapture log;
};

TEST_F(ObjectPoolTest, HandsOutItsObjectsInTurnUntilItRunsOut) {
    const auto pool = NewPool(R"(pooledObject="Test/Coin" startingPoolSize="2")");
    ASSERT_EQ(pool->Node().ChildCount(), 2);
    EXPECT_FALSE(pool->Node().Child(0).IsActiveSelf());

    const auto first = pool->Spawn<PoolableObject>();
    EXPECT_TRUE(first->Node().IsActiveInHierarchy());
    const Handle<SceneNode> elsewhere = SceneNode::Create("Elsewhere");
    elsewhere->SetPosition({50, 0, 0});
    first->Node().SetParent(elsewhere, Keep::Local);

    EXPECT_TRUE(first->Despawn());
    EXPECT_FALSE(first->Despawn());
    EXPECT_FALSE(first->Node().IsActiveSelf());
    EXPECT_EQ(first->Node().Position(), (Vector3{1, 2, 0}));

    EXPECT_NE(pool->Spawn<PoolableObject>(), first);
    EXPECT_EQ(pool->Spawn<PoolableObject>(), first);
    EXPECT_FALSE(pool->Spawn());
    EXPECT_THAT(log.TakeErrors(), ElementsAre(HasSubstr("Pool has run out of objects")));
    EXPECT_EQ(first->GetComponent<PoolListener>()->heard, "made out back out ");
    EXPECT_EQ(first->Node().Child(0).GetComponent<PoolListener>()->heard, "");
}

TEST_F(ObjectPoolTest, GrowsOnDemandAndShrinksBackToItsLimit) {
    const auto pool = NewPool(R"(pooledObject="Test/Coin" grows="true" shrinks="true" maxPoolSize="2")");
    const auto first = pool->Spawn<PoolableObject>();
    for (int i = 0; i < 3; ++i)
        pool->Spawn();

    pool->DespawnAll();
    first->Despawn();
    EXPECT_EQ(first->GetComponent<PoolListener>()->heard, "made out back gone");
    RunFrames();
    EXPECT_FALSE(first);
    EXPECT_EQ(pool->Node().ChildCount(), 2);

    pool->Node().Child(0).DestroyImmediately();
    EXPECT_TRUE(pool->Spawn()) << "an object that was destroyed from outside is passed over";
    EXPECT_EQ(pool->Node().ChildCount(), 1);
}

TEST_F(ObjectPoolTest, ATypedPoolKeepsAStockOfEachSoundTemplate) {
    const auto pool = NewPool(R"(typedPooledObjects="Test/Rock, Test/Pin, Test/Untyped, Test/Coin"
                                 typed="true" grows="true" startingPoolSize="1")");
    EXPECT_EQ(pool->AnyObjectType(), "pin");
    EXPECT_EQ(pool->Spawn<BasePoolableObject>("coin")->objectType, "coin");
    EXPECT_EQ(pool->Node().ChildCount(), 2);
    EXPECT_FALSE(pool->Spawn("gem"));
    EXPECT_THAT(log.TakeErrors(), ElementsAre(HasSubstr("not found on SceneNode rock."),
                                              HasSubstr("untyped's BasePoolableObject does not have an objectType"),
                                              "gem was not found in object pool"));
}

TEST_F(ObjectPoolTest, InAWindowOneThatGrowsMakesItsStockOverAFewFrames) {
    LoadPace::limit = TimeSpan();
    const auto pool =
        NewPool(R"(typedPooledObjects="Test/Pin, Test/Coin" typed="true" grows="true" startingPoolSize="2")");
    EXPECT_TRUE(pool->HasType("coin"));
    EXPECT_EQ(pool->Node().ChildCount(), 0);
    EXPECT_TRUE(pool->Spawn("coin"));
    RunFrames(4);
    LoadPace::limit.reset();
    EXPECT_EQ(pool->Node().ChildCount(), 5);
}

TEST_F(ObjectPoolTest, APoolWithoutATemplateSaysSoAtEverySpawn) {
    const auto pool = NewPool(R"(pooledObject="Test/Rock" grows="true")");
    EXPECT_FALSE(pool->Spawn());
    const auto notFound = HasSubstr("Poolable object(s) not found!");
    EXPECT_THAT(log.TakeErrors(), ElementsAre(notFound, notFound, HasSubstr("run out of objects")));
}

TEST_F(ObjectPoolTest, AnInterfaceElementIsHiddenRatherThanDeactivated) {
    const auto pool = NewPool(R"(pooledObject="Test/Pin" startingPoolSize="1")");
    const auto pin = pool->Spawn<PoolableUIObject>();
    const CanvasGroup& group = pin->GetCanvasGroup();
    const auto state = [&] { return std::tuple(group.Alpha(), group.IsInteractable(), group.BlocksRaycasts()); };
    EXPECT_EQ(state(), std::tuple(1, true, false));

    pin->shouldEnableBlocksRaycasts = true;
    pin->Despawn();
    EXPECT_TRUE(pin->Node().IsActiveInHierarchy());
    EXPECT_EQ(state(), std::tuple(0, false, false));
    pool->Spawn();
    EXPECT_EQ(state(), std::tuple(1, true, true));
}

TEST_F(ObjectPoolTest, AnObjectThatDespawnsItselfWhenDisabledIsQueuedOnce) {
    struct SelfReturning : Component {
        void OnDisable() override { GetComponent<PoolableObject>()->Despawn(); }
    };
    const auto pool = NewPool(R"(pooledObject="Test/Coin" grows="true")");
    const auto coin = pool->Spawn<PoolableObject>();
    coin->Node().AddComponent<SelfReturning>();
    coin->Despawn();
    EXPECT_EQ(pool->Spawn<PoolableObject>(), coin);
    EXPECT_NE(pool->Spawn<PoolableObject>(), coin);
    pool->DespawnAll();
}

} // namespace
} // namespace Nuvo
