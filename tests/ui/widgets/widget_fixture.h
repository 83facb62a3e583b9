#pragma once

#include "tests/engine/data_fixture.h"
#include "tests/engine/input_driver.h"
#include "tests/support/log_capture.h"
#include "ui/widgets/abstract_widget_asset_provider.h"
#include "ui/widgets/generic_widget_populator.h"
#include "ui/widgets/widget_model.h"

namespace Nuvo {

/// A populator whose widget data the test can change. `calls` has the arguments of each call of "on_call", as JSON.
class RecordingPopulator : public GenericWidgetPopulator {
public:
    using GenericWidgetPopulator::AddCallback;
    using GenericWidgetPopulator::widgetData;

    std::vector<std::string> calls;

protected:
    void RegisterCallbacks() override;
};

/// An asset provider whose loads wait until the test completes them. It has a sprite for every name except "missing".
class ManualAssetProvider : public AbstractWidgetAssetProvider {
public:
    void LoadAssetWithContext(const Object& context, const std::string& assetName, const WantedType& type,
                              Completion<void(Ref<Object>)> callback) override;
    void Instantiate(const std::string& assetName, bool releaseOnDestroy, Completion<void(Handle<SceneNode>)> callback,
                     Handle<SceneNode> parent, Keep keep) override;
    void ReleaseAssetsWithContext(const Object&) override { ++releaseCount; }

    std::vector<std::string> Pending() const;
    /// Completes the oldest pending load of the asset with this name.
    void Complete(std::string_view name);
    void CompleteAll();

    int releaseCount = 0;

private:
    std::vector<std::pair<std::string, std::function<void()>>> loads;
};

/// A canvas of the screen's size, whose root has a `RecordingPopulator`.
class WidgetTest : public DataTest {
protected:
    WidgetTest();
    void TearDown() override;

    /// Creates the root, with this XML as its content.
    void Show(const std::string& content);
    /// Writes the members of a JSON object into the populator's widget data, and runs a frame.
    void Feed(std::string_view json);

    SceneNode& NodeAt(std::string_view path) const { return *root->Find(path); }
    template <class T>
    T& At(std::string_view path) const {
        return *NodeAt(path).GetComponent<T>();
    }
    /// Returns the texts of all active labels beneath a node, in the order of the tree.
    std::vector<std::string> TextsIn(std::string_view path) const;
    std::vector<std::string> TakeCalls() { return std::exchange(populator->calls, {}); }

    LogCapture log;
    InputDriver input{[this] { RunFrames(); }};
    Ref<ManualAssetProvider> assets = New<ManualAssetProvider>();
    Handle<SceneNode> root;
    Handle<RecordingPopulator> populator;
};

} // namespace Nuvo
