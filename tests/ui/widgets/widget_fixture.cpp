/*
 * Builds a screen from XML for a widget test, feeds its populator with JSON and holds asset loads
 * back until the test releases them. Show has to run before Feed or TextsIn, since these go
 * through the root and the populator that it sets. Both kinds of load queue a closure under the
 * asset's name, which Complete runs. The asset provider is global state, so TearDown resets it.
 */
#include "tests/ui/widgets/widget_fixture.h"

#include "engine/assets/assets.h"
#include "engine/data/type_registry.h"
#include "engine/render/sprite.h"
#include "engine/text/text.h"
#include "ui/ui_registration.h"
#include "ui/widgets/widget_settings.h"

namespace Nuvo {

void RecordingPopulator::RegisterCallbacks() {
    AddCallback("on_call", [this](const ListRef& arguments) { calls.push_back(Value(arguments).ToString()); });
}

void ManualAssetProvider::LoadAssetWithContext(const Object&, const std::string& assetName, const WantedType&,
                                               Completion<void(Ref<Object>)> callback) {
    loads.emplace_back(assetName, [=] {
        const Ref<Sprite> sprite = New<Sprite>(*Assets::Get<Sprite>("emoji:🏠"));
        sprite->SetName(assetName);
        callback(assetName == "missing" ? nullptr : sprite);
    });
}

void ManualAssetProvider::Instantiate(const std::string& assetName, bool, Completion<void(Handle<SceneNode>)> callback,
                                      Handle<SceneNode> parent, Keep) {
    loads.emplace_back(assetName, [=] {
        // The parent is checked when the load completes, not when it is requested, so a parent
        // destroyed in between gives the callback null.
        callback(parent && Assets::Find<SceneNode>(assetName) ? Assets::Instantiate(assetName, parent) : nullptr);
    });
}

std::vector<std::string> ManualAssetProvider::Pending() const {
    std::vector<std::string> names;
    for (const auto& load : loads)
        names.push_back(load.first);
    return names;
}

void ManualAssetProvider::Complete(std::string_view name) {
    const auto load = std::ranges::find_if(loads, [&](const auto& each) { return each.first == name; });
    ASSERT_TRUE(load != loads.end()) << name << " is not loading";
    // Copied and erased before it runs, because the callback may request another load, which can
    // reallocate the vector.
    const std::function<void()> complete = load->second;
    loads.erase(load);
    complete();
}

void ManualAssetProvider::CompleteAll() {
    // Takes the front anew on each pass, so loads that a callback adds are completed too.
    while (!loads.empty())
        Complete(Pending().front());
}

WidgetTest::WidgetTest() {
    RegisterUiTypes(TypeRegistry::Instance());
    TypeRegistry::Instance().Add<RecordingPopulator>();
    WidgetSettings::SetAssetProvider(assets);
}

void WidgetTest::TearDown() {
    DataTest::TearDown();
    WidgetSettings::SetAssetProvider(nullptr);
    AbstractWidgetPopulator::useDesignerData = false;
}

void WidgetTest::Show(const std::string& content) {
    WriteData("views/under_test.xml", "<Node name='root'><Canvas/><RecordingPopulator/>" + content + "</Node>");
    root = Assets::Instantiate("UnderTest");
    populator = root->GetComponent<RecordingPopulator>();
}

void WidgetTest::Feed(std::string_view json) {
    const DictionaryRef members = Json::Parse(json).AsDictionary();
    // Keys that the JSON leaves out keep their values, so "{}" just refreshes the screen after a
    // test has changed data directly.
    for (const auto& [key, value] : members)
        populator->widgetData[key] = value;
    populator->SetDirty();
    RunFrames();
}

std::vector<std::string> WidgetTest::TextsIn(std::string_view path) const {
    std::vector<std::string> texts;
    for (const Handle<Text>& label : NodeAt(path).GetComponentsInChildren<Text>()) {
        if (label->IsActiveAndEnabled())
            texts.push_back(label->GetText());
    }
    return texts;
}

} // namespace Nuvo
