/*
 * Checks singletons whose data is an XML asset. The plain form loads its asset on first use and
 * holds it until the singletons are cleared, whereas the legacy form only knows an asset that
 * something else has loaded. The destructor of the fixture clears the instances, so that no test
 * starts with the asset of another.
 */
#include "engine/data/type_registry.h"
#include "foundation/singletons/singleton_scriptable_object.h"
#include "tests/engine/data_fixture.h"
#include "tests/support/log_capture.h"

namespace Nuvo {
namespace {

struct TestPrices : SingletonScriptableObject<TestPrices> {
    static void Describe(Fields<TestPrices>& fields) { fields.Add("bread", &TestPrices::bread); }

    int bread = 0;
};

struct TestTaxes : LegacySingletonScriptableObject<TestTaxes> {
    static void Describe(Fields<TestTaxes>&) {}
};

struct SingletonAssetTest : DataTest {
    SingletonAssetTest() { TypeRegistry::Instance().Add<TestPrices>().Add<TestTaxes>(); }
    ~SingletonAssetTest() override { SingletonUtility::ClearSingletonInstances(); }
};

TEST_F(SingletonAssetTest, LoadsOnFirstUseAndLooksAgainAfterARestart) {
    WriteData("settings/prices.xml", R"(<TestPrices bread="3"/>)");
    const Ref<TestPrices> first = &TestPrices::Instance();
    EXPECT_EQ(first->bread, 3);

    // The asset cache lets go of the object, but the singleton keeps its own reference and returns
    // the same one.
    Assets::Forget(*first);
    EXPECT_EQ(first, &TestPrices::Instance());
    SingletonUtility::ClearSingletonInstances();
    // Because first still holds the old object, the reloaded one cannot have the same address by
    // chance.
    EXPECT_NE(first, &TestPrices::Instance());
}

TEST_F(SingletonAssetTest, AMissingAssetIsLoggedAtEveryRead) {
    LogCapture log;
    EXPECT_EQ(TestPrices::TryInstance(), nullptr);
    EXPECT_THROW(TestPrices::Instance(), NullReferenceError);
    const auto missing = testing::HasSubstr("TestPrices in resources folders");
    EXPECT_THAT(log.TakeErrors(), testing::ElementsAre(missing, missing));
}

TEST_F(SingletonAssetTest, TheLegacyFormLoadsNothingItself) {
    WriteData("settings/taxes.xml", "<TestTaxes/>");
    EXPECT_EQ(TestTaxes::TryInstance(), nullptr);
    const Ref<TestTaxes> loaded = Assets::Get<TestTaxes>("Taxes");
    EXPECT_EQ(loaded, TestTaxes::TryInstance());
}

} // namespace
} // namespace Nuvo
