/*
 * Checks how assets are shared, renamed, released and reported on while they load. The fixture
 * writes three texts and three mappings from one address to another, and its Load requests a text
 * on behalf of a context and records the answer. Loads finish while frames run, so what a test
 * does before RunFrames happens to a load that is still pending. The tests at the end need no
 * fixture and check plain calculations.
 */
#include "engine/assets/text_asset.h"
#include "foundation/singletons/singleton_utility.h"
#include "tests/support/log_capture.h"
#include "tests/ui/view_fixture.h"
#include "ui/assets/addressable_widget_asset_provider.h"
#include "ui/assets/asset_manager.h"
#include "ui/assets/asset_variant_config.h"
#include "ui/assets/operation_extensions.h"
#include "ui/assets/simulated_operation_handle_container.h"

namespace Nuvo {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

class AssetManagerTest : public ViewTest {
protected:
    AssetManagerTest() {
        // The content of a text is its own name in lower case, so the recorded answers tell which
        // file was served, even when a mapping has changed the address.
        for (const std::string name : {"ant", "bee", "cat"})
            WriteData("texts/" + name + ".txt", name);
        WriteData("views/crate.xml", "<Node/>");
        // Both files carry the label "base" and disagree about Pet. The one written first has the
        // later name, so its win shows that the names decide and not the order of writing.
        WriteMapping("b_later", "base", "<Entry from='Pet' to='Bee'/><Entry from='Bee' to='Cat'/>");
        WriteMapping("a_earlier", "base", "<Entry from='Pet' to='Ant'/>");
        WriteMapping("variation", "split", "<Entry from='Bee' to='Ant'/>");
    }

    void WriteMapping(const std::string& name, const std::string& label, const std::string& entries) {
        WriteData("settings/" + name + ".xml",
                  "<AddressableMapping labels='" + label + "'><entries>" + entries + "</entries></AddressableMapping>");
    }

    // The context stands for whoever wants the asset: releasing it drops its requests. A load that
    // fails is recorded as "none", which keeps it apart from a load that never answered.
    Ref<AssetOperation> Load(const Object& context, const char* address) {
        return AssetManager::LoadAssetWithContext<TextAsset>(
            &context, address, [this](Ref<TextAsset> text) { loaded.push_back(text ? text->Content() : "none"); });
    }

    Object first;
    Object second;
    std::vector<std::string> loaded;
    LogCapture log;
};

TEST_F(AssetManagerTest, ContextsShareOneLoadUntilTheLastLetsGo) {
    const auto load = Load(first, "Ant");
    // The first load is still pending here, so the second context must join it and not start its
    // own.
    EXPECT_EQ(Load(second, "Ant"), load);
    RunFrames();
    // No frame runs after this request: an asset that is already there is answered at once.
    Load(first, "Ant");
    EXPECT_THAT(loaded, ElementsAre("ant", "ant", "ant"));

    const Ref<TextAsset> asset = load->ResultAs<TextAsset>();
    AssetManager::ReleaseAssetsWithContext(&first);
    // The first context asked twice, yet a single release lets go of all it had. The hold that is
    // left is there for the second context.
    EXPECT_EQ(Addressables::HoldCount(*asset), 1);
    AssetManager::ReleaseAssetsWithContext(&second);
    EXPECT_EQ(Addressables::HoldCount(*asset), 0);
}

TEST_F(AssetManagerTest, AnAssetThatNobodyWantsAnyMoreIsReleasedOnArrival) {
    const auto load = Load(first, "Ant");
    // Released before a frame has run. The asset still arrives, but the callback stays silent and
    // no hold may remain.
    AssetManager::ReleaseAssetsWithContext(&first);
    RunFrames();
    EXPECT_THAT(loaded, IsEmpty());
    EXPECT_EQ(Addressables::HoldCount(*load->ResultAs<TextAsset>()), 0);
}

TEST_F(AssetManagerTest, AFailedLoadAnswersNullAndIsTriedAnew) {
    for (const Object* context : {&first, &second}) {
        Load(*context, "Dodo");
        RunFrames();
    }
    EXPECT_THAT(loaded, ElementsAre("none", "none"));
    // Two errors show that the second context caused a real attempt and was not answered from a
    // remembered failure.
    EXPECT_THAT(log.TakeErrors(), SizeIs(2));
}

TEST_F(AssetManagerTest, LaterMappingsWinAndAreNotChained) {
    AssetManager::LoadAddressableMappings("base");
    AssetManager::LoadAddressableMappings("split");
    // The mappings must have arrived before the first address is looked up.
    RunFrames();
    for (const char* address : {"Pet", "Bee", "Cat"})
        Load(first, address);
    RunFrames();
    // Pet becomes Bee and stops there, although Bee has a mapping too. Bee becomes Ant because
    // "split" was loaded after "base", which says Cat. Cat has no mapping and stays itself.
    EXPECT_THAT(loaded, ElementsAre("bee", "ant", "cat"));

    AssetManager::ReleaseAssetsWithContext(&first);
    // Forgets both sets of mappings. If "base" were left, Bee would give "cat"; if "split" were
    // left, "ant".
    SingletonUtility::ClearSingletonInstances();
    Load(first, "Bee");
    RunFrames();
    EXPECT_EQ(loaded.back(), "bee") << "the next player may be in no split test";
}

TEST_F(AssetManagerTest, WaitingForAWidgetsAssetsOutlastsAFailure) {
    AddressableWidgetAssetProvider provider;
    provider.Instantiate("Crate", /*releaseOnDestroy=*/true, /*callback=*/nullptr, /*parent=*/nullptr);
    provider.Instantiate("Dodo", /*releaseOnDestroy=*/true, /*callback=*/nullptr, /*parent=*/nullptr);
    // Must be built before frames run, because the provider drops its operations as they finish
    // and its list is empty at the end.
    OperationHandleContainer all(provider.GetActiveOperations());
    std::vector<std::string> events;
    all.OnUnavailable().Add([&](auto) { events.emplace_back("unavailable"); });
    all.OnCompleted().Add([&](auto) { events.emplace_back("completed"); });
    RunFrames();
    // The failure of Dodo is reported as it happens, but completion waits for the crate as well
    // and comes once.
    EXPECT_THAT(events, ElementsAre("unavailable", "completed"));
    EXPECT_FALSE(all.IsSuccess());
    EXPECT_THAT(provider.GetActiveOperations(), IsEmpty());
    EXPECT_THAT(log.TakeErrors(), SizeIs(1));
}

TEST_F(AssetManagerTest, AHandleUsesUpItsAttemptsBeforeItGivesUp) {
    // The function is called anew for each attempt. Three attempts log three errors, but the
    // handle reports itself unavailable once, after the last.
    const auto handle = New<OperationHandle>([] { return Addressables::Load<TextAsset>("Dodo"); });
    handle->SetMaxDownloadAttempts(3);
    int reports = 0;
    handle->OnUnavailable().Add([&](auto) { ++reports; });
    RunFrames(5);
    EXPECT_EQ(reports, 1);
    EXPECT_THAT(log.TakeErrors(), SizeIs(3));
}

TEST_F(AssetManagerTest, ProgressCountsANestedContainerOnlyWhenAllOfItIsDone) {
    const auto pending = New<OperationHandle>();
    const auto nested = New<OperationHandleContainer>();
    nested->Add(Load(first, "Ant"));
    nested->Add(pending);
    const auto all = New<OperationHandleContainer>();
    all->Add(nested);
    all->Add(Load(first, "Bee"));
    RunFrames();

    std::vector<std::string> texts;
    std::vector<float> bar;
    RunningRoutine::Start(&first, OperationExtensions::LoadProgressUpdate(
                                      all, 0.5f, 1, [&](float value) { bar.push_back(value); },
                                      [&](const std::string& current, const std::string& total) {
                                          texts.push_back(current + "/" + total);
                                      }));
    pending->SetHandle(Load(first, "Cat"));
    RunSeconds(0.5);
    // The bar runs from 0.5 to 1. The nested container is half done and Bee is done, which
    // averages 0.75, and 0.5 + 0.75 * 0.5 = 0.875.
    EXPECT_THAT(bar, ElementsAre(0.875f, 1));
    // The texts count single loads. Ant is loaded but does not count while its container is
    // incomplete, so Bee alone gives 1 of 3.
    EXPECT_THAT(texts, ElementsAre("1/3", "3/3"));
}

TEST(AssetProgressTest, SimulatedProgressSlowsDown) {
    ProgressSimulator simulator;
    // One simulator runs through all rows, so the steps must ascend. The average gain per step
    // falls from 0.04 to 0.02, then to 0.003875 and to about 0.0004.
    for (const auto& [steps, progress] : {std::pair{10, 0.4}, {20, 0.6}, {70, 0.79375}, {80, 0.79775}, {587, 1}}) {
        while (simulator.iteration < steps)
            simulator.Step();
        EXPECT_NEAR(simulator.progress, progress, 1e-5) << steps;
    }
}

TEST(AssetProgressTest, FormatsBytes) {
    // INT64_MIN has no positive counterpart in 64 bits, so it cannot simply be negated for
    // formatting. 5,000,000 / 1,048,576 is 4.768, hence 4.77MB.
    const std::pair<int64_t, const char*> cases[] = {
        {1023, "1023 B"}, {1024, "1.00KB"}, {-1536, "-1.50KB"}, {5'000'000, "4.77MB"}, {INT64_MIN, "-8.00EB"}};
    for (const auto& [bytes, text] : cases)
        EXPECT_EQ(OperationExtensions::FormatToBytes(bytes, 2), text);
    // A negative number of decimals counts as none.
    EXPECT_EQ(OperationExtensions::FormatToBytes(2048, -1), "2KB");
}

TEST(AssetVariantConfigTest, PicksTheLastOfTheWidestBucketsThatFit) {
    AssetVariantConfig config;
    config.defaultAssetVariant = "plain";
    // At 900 both buckets of 720 fit and the last one wins. At 719 none of the positive ones fits,
    // and the bucket of -1 is passed over for the default, although 719 is greater than -1.
    config.assetVariantBuckets = {{1080, "large"}, {720, "medium"}, {720, "later"}, {-1, "never"}};
    EXPECT_EQ(config.VariantFor(1080), "large");
    EXPECT_EQ(config.VariantFor(900), "later");
    EXPECT_EQ(config.VariantFor(719), "plain");
}

} // namespace
} // namespace Nuvo
