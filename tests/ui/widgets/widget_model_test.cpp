/*
 * Checks how data flows from a populator through widget models down to the widgets, and how method
 * calls flow back up to registered callbacks. Tests of whole screens build a view with Show, pass
 * data in with Feed and read labels, models or the error log; the later ones create a populator on
 * a bare node and drive its life cycle themselves. Changes to a populator's data reach its model
 * when a frame refreshes it, so most checks come after RunFrames or Feed.
 */
#include "observation/observable_dictionary.h"
#include "observation/observable_object.h"
#include "platform/device/url_opener.h"
#include "runtime/json.h"
#include "tests/ui/widgets/widget_fixture.h"
#include "ui/widgets/child_widget_populator.h"
#include "ui/widgets/on_enable_widget_populator.h"
#include "ui/widgets/widget.h"
#include "ui/widgets/widget_data_key_populator.h"
#include "ui/widgets/widget_event.h"
#include "ui/widgets/widget_utils.h"

namespace Nuvo {
namespace {

using testing::AllOf, testing::Contains, testing::ElementsAre, testing::Eq, testing::HasSubstr, testing::IsEmpty,
    testing::SizeIs, testing::ThrowsMessage;
using WidgetModelTest = WidgetTest;
using PopulatorTest = WidgetTest;

TEST_F(WidgetModelTest, PathsParseWalkAndWrite) {
    Show("");
    // Digits become an index, so "007" is the number 7, and the gap between two slashes stays as
    // an empty key.
    EXPECT_THAT(WidgetDataPath::StringAsPath("items/007//name"), ElementsAre("items", 7, "", "name"));
    EXPECT_EQ(WidgetDataPath("").Count(), 0);
    EXPECT_THROW(WidgetDataPath().AppendToPath(ListRef{"a", 1.5}), ArgumentError);

    const Value tree = Json::Parse(R"({"items": [{"name": "Sofa"}]})");
    const auto walk = [&](std::string_view path) {
        return WidgetUtils::TraverseTree(tree, WidgetDataPath(path), *root);
    };
    EXPECT_EQ(walk("items/0/name"), "Sofa");
    EXPECT_THAT([&] { walk("items/1"); },
                ThrowsMessage<Error>(Eq("Size 2 Path items/1 could not be found in widget model data for root")));
    // "-1" is read as an index and fails the range check, while a name cannot index a list at all
    // and fails as a cast.
    EXPECT_THROW(walk("items/-1"), ArgumentOutOfRangeError);
    EXPECT_THROW(walk("items/name"), InvalidCastError);
    // The list has one item, so index 1 is just past its end: a leaf write replaces items and does
    // not append.
    EXPECT_THROW(WidgetUtils::AddLeafNode(walk("items"), 1, 0), ArgumentOutOfRangeError);

    struct Price : WidgetDataKeyPopulator {
        using WidgetDataKeyPopulator::WidgetDataKeyPopulator;
        Value PopulateKeyData() override { return 40; }
    };
    Value seenWhenDirty;
    // The callback walks the tree itself, so it finds 40 only if the value is stored before the
    // data is reported dirty; in the other order the walk would throw.
    Price(tree.AsDictionary(), "items/0", "price", root, [&] { seenWhenDirty = walk("items/0/price"); }).Populate();
    EXPECT_EQ(seenWhenDirty, 40);
}

TEST_F(WidgetModelTest, Conditions) {
    Show("");
    Feed(R"({"near": 1.00005, "far": 1.0002, "none": null, "word": "tRue", "digits": "3", "list": []})");
    const auto holds = [&](std::string_view text) {
        return WidgetConditionDataKey::Parse(text).GetConditionalResult(*populator->widgetModel);
    };
    // Numbers compare with a tolerance: 1.00005 equals 1, but 1.0002 does not. Text is converted
    // as needed, so "tRue" is a true condition and "3" compares as 3. A question mark asks for
    // presence: an empty list is present, null is not.
    for (const char* text : {"near == 1", "far != 1", "!none", "!none?", "!absent?", "list?", "word", "digits >= 3",
                             "digits <= 3", "none < 1", "far > 1"})
        EXPECT_TRUE(holds(text)) << text;
    for (const char* text : {"far == 1", "near != 1", "none", "none?", "!word", "digits > 3", "digits < 3"})
        EXPECT_FALSE(holds(text)) << text;
    // Without the question mark a missing key is an error, and so is text such as "3" that does
    // not read as a boolean.
    EXPECT_THROW(holds("absent"), KeyNotFoundError);
    EXPECT_THROW(holds("digits"), FormatError);
    EXPECT_THROW(holds("list > 0"), InvalidCastError);
}

TEST_F(WidgetModelTest, AReplacementAnnouncesEveryKey) {
    Show("");
    WidgetModel& model = *populator->widgetModel;
    std::vector<std::string> heard;
    const auto note = [&](const Value& before, const Value& after) {
        heard.push_back(Format("{0}>{1}", before, after));
    };
    model.AddObserverOnKey("a", note);
    model.UpdateData({{"a", 1}, {"b", 2}});
    model.AddObserverOnKey("b", note);
    model.UpdateData({{"a", 1}});
    model.SetItem("a", 1);
    model.SetItem("a", 3);
    // Observing "b" reports its present value at once, hence ">2". The second UpdateData replaces
    // the whole dictionary, so "a" is announced as new though it is still 1, and "b" as gone.
    // Setting "a" to 1 again is silent; setting it to 3 gives "1>3".
    EXPECT_THAT(heard, ElementsAre(">1", ">2", ">1", "2>", "1>3"));

    model.preserveMissingKeys = true;
    model.UpdateData({{"b", 4}});
    EXPECT_EQ(Value(model.Data()).ToString(), R"({"a":3,"b":4})");
}

TEST_F(WidgetModelTest, ADirtyParentHandsItsChildrenTheSameDictionaryAgain) {
    Show(
        R"(<Node name="hero"><WidgetModel path="heroes/0" key="stats"/><Component of='Text'/><PlainTextWidget key="level"/></Node>
            <Node name="late" active="false"><WidgetModel path="heroes/0/stats"/><Component of='Text'/><PlainTextWidget key="level"/></Node>)");
    Feed(R"({"heroes": [{"stats": {"level": 1}}]})");
    // Writes into the dictionary that the populator's data holds, so the model gets the same
    // object on the next refresh and has to pass it on regardless. The inactive node "late" reads
    // the same value once it is activated.
    At<WidgetModel>("hero").Data()["level"] = 2;
    Feed("{}");
    EXPECT_THAT(TextsIn("hero"), ElementsAre("2"));

    NodeAt("late").SetActive(true);
    RunFrames();
    EXPECT_THAT(TextsIn("late"), ElementsAre("2"));

    // An inactive model keeps its old data, here level 2, and catches up during SetActive, without
    // waiting for a frame.
    NodeAt("hero").SetActive(false);
    Feed(R"({"heroes": [{"stats": {"level": 3}}]})");
    EXPECT_EQ(At<WidgetModel>("hero").Item("level"), 2);
    NodeAt("hero").SetActive(true);
    EXPECT_THAT(TextsIn("hero"), ElementsAre("3"));

    // From here the model is cut off from its parent: level 4 does not arrive, and it becomes its
    // own root.
    At<WidgetModel>("hero").OnWidgetDestroy();
    Feed(R"({"heroes": [{"stats": {"level": 4}}]})");
    EXPECT_THAT(TextsIn("hero"), ElementsAre("3"));
    EXPECT_EQ(At<WidgetModel>("hero").Root(), &At<WidgetModel>("hero"));
}

TEST_F(WidgetModelTest, BadDataIsLoggedWithThePathAndTheRestStillShows) {
    Show(R"(<Node name="loop"><WidgetModel parent="@self"/></Node>
            <Node name="absent"><WidgetModel key="nothing"/></Node>
            <Node name="leaf"><WidgetModel key="title"/></Node>
            <Node name="switch"><Component of='Toggle'/><ToggleWidget key="title"/></Node>
            <Node name="title"><Component of='Text'/><PlainTextWidget key="title"/></Node>)");
    Feed(R"({"title": "Shop"})");
    EXPECT_THAT(log.TakeErrors(), ElementsAre(HasSubstr("root>loop[WidgetModel]-This Widget Model references itself"),
                                              AllOf(HasSubstr("root>switch"), HasSubstr("found a text")),
                                              AllOf(HasSubstr("root>absent"), HasSubstr("Key Not Found in parent!")),
                                              AllOf(HasSubstr("root>leaf"), HasSubstr("Value is not a dictionary"))));
    // A model whose key is missing falls back to its parent's data.
    EXPECT_EQ(At<WidgetModel>("absent").Item("title"), "Shop");
    EXPECT_THAT(TextsIn("title"), ElementsAre("Shop"));
}

TEST_F(WidgetModelTest, DataThatHoldsItsOwnScreenDoesNotKeepItAlive) {
    Show("");
    populator->widgetData["self"] = populator;
    populator->widgetData["model"] = populator->widgetModel;
    Feed("{}");
    const auto* const lifeline = populator->widgetModel->GetLifeline();
    // The raw pointer is read after the root is gone, so this handle has to keep the lifeline in
    // existence until then.
    const Handle<WidgetModel> keepsTheLifeline = populator->widgetModel;
    root->DestroyImmediately();
    EXPECT_EQ(lifeline->Target(), nullptr);
}

TEST_F(PopulatorTest, RefreshesOnceAFrameBetweenItsEvents) {
    Show("");
    std::string order;
    const auto listen = [&](WidgetEventExecutionType when, int type, ViewCallback handler) {
        populator->widgetModel->AddWidgetEventListener(New<WidgetEventListener>(when, WidgetEventType{type}, handler));
    };
    listen(WidgetEventExecutionType::POST, 2, [&](const ListRef&) { order += " post"; });
    listen(WidgetEventExecutionType::PRE, 1, [&](const ListRef& arguments) {
        order += " pre" + std::to_string(arguments[0].As<int>());
        populator->EmitWidgetEvent({2});
    });
    populator->onWidgetDataUpdated.Add([&] { order += " refresh"; });

    populator->EmitWidgetEvent({1}, {7});
    populator->SetDirty();
    populator->SetDirty();
    RunFrames(2);
    // Two SetDirty calls give one refresh. The PRE handler runs before it and emits event 2, whose
    // POST handler still runs after it.
    EXPECT_EQ(order, " pre7 refresh post");

    order.clear();
    // Converting the text to an int throws before anything is appended or event 2 is emitted. The
    // error is logged, and the next event still runs, with no refresh because nothing is dirty.
    populator->EmitWidgetEvent({1}, {"throws"});
    populator->EmitWidgetEvent({1}, {8});
    RunFrames(4);
    EXPECT_THAT(log.TakeErrors(), SizeIs(1));
    EXPECT_EQ(order, " pre8 post");
}

TEST_F(PopulatorTest, AChildAddsItsOwnKeysAndReachesTheCallbacksAbove) {
    Show(R"(<Node name="part"><ChildWidgetPopulator/><Widget/></Node>
            <Node name="apart"><GenericWidgetPopulator/></Node>)");
    const Widget& widget = At<Widget>("part");
    // Writes to the child's own data, so its "b" of 3 wins over the 2 from above, while "a" is
    // inherited.
    widget.CallMethod("write_data", "", {"b", 3});
    Feed(R"({"a": 1, "b": 2, "args": ["x", "y"]})");
    EXPECT_EQ(widget.GetModel()->Item("a"), 1);
    EXPECT_EQ(widget.GetModel()->Item("b"), 3);
    EXPECT_TRUE(At<WidgetModel>("apart").Data().IsEmpty());

    // The list under the key comes first, then the extra arguments. The second call shows that the
    // stored list has not grown. The third finds the number 1 instead of a list, so it is logged
    // and not made.
    widget.CallMethod("on_call", "args", {"z"});
    widget.CallMethod("on_call", "args");
    widget.CallMethod("on_call", "a");
    EXPECT_THAT(TakeCalls(), ElementsAre(R"(["x","y","z"])", R"(["x","y"])"));
    EXPECT_THAT(log.TakeErrors(), ElementsAre(HasSubstr("on_call should have been called with a arguments")));
    EXPECT_THAT([&] { widget.CallMethod("on_nothing"); },
                ThrowsMessage<Error>(Eq("The callback on_nothing does not exist.")));
}

TEST_F(PopulatorTest, BuiltInCallbacks) {
    struct Browser : UrlOpener {
        void Launch(const std::string& url) override { opened.push_back(url); }
        std::vector<std::string> opened;
    } browser;
    Show("");
    Feed(R"({"items": [0, 0, 0]})");
    const ViewCallback write = populator->GetCallback("write_data");
    // Index 2 is the last of three items and is written, index 3 is past the end, and a path
    // without a value is too short.
    for (const ListRef& arguments : {ListRef{"items", 2, 5}, ListRef{"items", 3, 5}, ListRef{"title"}})
        write(arguments);
    EXPECT_EQ(populator->widgetData["items"].ToString(), "[0,0,5]");
    EXPECT_THAT(log.TakeErrors(), ElementsAre(HasSubstr("Failed to write"), HasSubstr("Not enough arguments")));

    // "httpx" shows that the scheme has to match as a whole, not just by its first letters.
    for (const char* url : {"https://example.com/a?b=$(c)", "file:///etc/passwd", "--help", "httpx://a", ""})
        populator->GetCallback("open_url")({url});
    EXPECT_THAT(browser.opened, ElementsAre("https://example.com/a?b=$(c)"));
}

struct CountingPopulator : OnEnableWidgetPopulator {
    void RegisterCallbacks() override { AddCallback("on_pick", &CountingPopulator::OnPick); }
    void StartRuntimePopulating() override { history += "+"; }
    void StopRuntimePopulating() override { history += "-"; }
    void OnPick(const std::string& name, int index) { history += name + std::to_string(index); }

    std::string history;
};

TEST_F(PopulatorTest, PopulatesWhileEnabledFromItsStartOn) {
    const Handle<CountingPopulator> counting = SceneNode::Create("hud")->AddComponent<CountingPopulator>();
    // Toggling before the first frame must not populate, so the history stays empty; afterwards
    // the same loop adds "-+".
    for (const bool enabled : {false, true})
        counting->SetEnabled(enabled);
    EXPECT_EQ(counting->history, "");
    RunFrames();
    for (const bool enabled : {false, true})
        counting->SetEnabled(enabled);
    counting->GetCallback("on_pick")({"sofa", 2});
    EXPECT_EQ(counting->history, "+-+sofa2");
}

struct StorePopulator : GenericWidgetPopulator {
    void RuntimeSetup(const ListRef& arguments) override {
        ReadArguments(arguments, key, std::ignore, Optional(title, "Shop"), owner);
    }
    // Reads the key, so Setup has to come before StartPopulating. Refill runs once right away,
    // then when the total or this key's price changes.
    void StartRuntimePopulating() override { CallNowAndOnChange(&StorePopulator::Refill, total, KeyIn(prices, key)); }
    void Refill() { widgetData["text"] = Format("{0} {1}/{2}", title, prices.Get(key), total.Val()); }

    std::string key;
    std::string title;
    Handle<SceneNode> owner;
    ObservableObject<int> total;
    ObservableDictionary<std::string, int> prices;
};

TEST_F(PopulatorTest, KeepsItselfFilledFromItsSourcesUntilItStops) {
    const Handle<StorePopulator> store = SceneNode::Create("store")->AddComponent<StorePopulator>();
    const auto text = [&] {
        RunFrames();
        return store->widgetModel->Item("text");
    };
    store->Setup({"sofa"});
    store->StartPopulating();
    // A key without a price reads as 0.
    EXPECT_EQ(text(), "Shop 0/0");
    store->total.SetVal(9);
    store->prices.Put("lamp", 2);
    store->prices.Put("sofa", 5);
    EXPECT_EQ(text(), "Shop 5/9");
    store->StopPopulating();
    store->prices.Put("sofa", 6);
    store->total.SetVal(8);
    EXPECT_EQ(text(), "Shop 5/9");
}

TEST_F(PopulatorTest, ArgumentsThatDoNotFitNameTheScreenAndThePosition) {
    const Handle<StorePopulator> store = SceneNode::Create("store")->AddComponent<StorePopulator>();
    store->Setup({"sofa", 7, "Sale", &store->Node()});
    EXPECT_EQ(store->title + " " + store->owner->Name(), "Sale store");
    store->Setup({"lamp"});
    EXPECT_EQ(store->title, "Shop");
    EXPECT_FALSE(store->owner);
    // Positions count from 1 and include the ignored second argument, so the 8 in the title's
    // place is argument 3.
    for (const auto& [arguments, complaint] :
         {std::pair(ListRef(), "argument 1 of StorePopulator: Expected a text, found null"),
          std::pair(ListRef{"sofa", 7, 8}, "argument 3 of StorePopulator: Expected a text, found a number")})
        EXPECT_THAT([&] { store->Setup(arguments); },
                    ThrowsMessage<InvalidCastError>(Eq(Format("store: {0}", complaint))));
}

TEST_F(PopulatorTest, APreviewShowsItsDesignerDataAndPretendsToCall) {
    // Set before Show, so that the populators see the flag from their creation on.
    AbstractWidgetPopulator::useDesignerData = true;
    Show(R"(<Node name="part"><OnEnableWidgetPopulator designerData='{"title": "Shop"}'/>
              <Component of='Text'/><PlainTextWidget key="title"/></Node>)");
    RunFrames();
    EXPECT_THAT(TextsIn("part"), ElementsAre("Shop"));
    // No populator registers "on_buy"; in a preview the call is logged instead of throwing.
    At<Widget>("part").CallMethod("on_buy", "", {1, "a"});
    EXPECT_THAT(log.TakeMessages(), Contains(HasSubstr("Pretending to call method on_buy with arguments [1, a]")));
}

} // namespace
} // namespace Nuvo
