/*
 * Checks how data files become assets, node trees and scenes. The fixture registers two sample
 * types and writes two files that refer to each other by address; the tests add files of their
 * own, load them and look at the resulting fields, links and event calls. The sample component
 * records what it sees while it is built, which makes the order of reading, linking and creation
 * visible. Requests and scene loads are only finished by running a frame, so those tests check the
 * state before or after it.
 */
#include "engine/assets/addressables.h"
#include "engine/assets/assets.h"
#include "engine/assets/text_asset.h"
#include "engine/data/instantiate.h"
#include "engine/data/type_registry.h"
#include "engine/math/color.h"
#include "engine/scene/scene_event.h"
#include "tests/engine/data_fixture.h"
#include "tests/support/log_capture.h"

namespace Engine {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::SizeIs;
using testing::ThrowsMessage;

struct Paint : Asset {
    // Thin runs after the fields are read, because it derives its colour from one of them: #f00
    // gives red with an alpha of 0.5.
    static void Describe(Fields<Paint>& fields) { fields.Add("color", &Paint::color).AfterRead(&Paint::Thin); }
    void Thin() { thinned = color.WithAlpha(0.5f); }

    Color color;
    Color thinned;
};

struct Stop {
    static void Describe(Fields<Stop>& fields) { fields.Add("angle", &Stop::angle).Add("at", &Stop::at); }
    int angle = 0;
    Handle<SceneNode> at;
};

struct Hinge : Component {
    static void Describe(Fields<Hinge>& fields) {
        // The alias takes a name that the loader reserves for itself. It lets a test show that the
        // reserved meaning wins even where a component has such a field.
        fields.Add("label", &Hinge::label)
            .Alias("unless", &Hinge::label)
            .Add("angles", &Hinge::angles)
            .Add("notes", &Hinge::notes)
            .Add("stops", &Hinge::stops)
            .Add("partner", &Hinge::partner)
            .Add("paint", &Hinge::paint)
            .Add("onTurned", &Hinge::onTurned)
            .AfterRead(&Hinge::CountAngles);
    }
    // Adds instead of assigning, so that a second call for the same object would show up as a
    // doubled count.
    void CountAngles() { anglesRead += angles.size(); }
    // Keeps the partner's label as it is at this moment. A test can tell from it that the link was
    // set and the partner's fields were read before creation.
    void OnCreate() override { partnerLabelAtCreation = partner ? partner->label : ""; }
    void Relabel(const std::string& text) { label = text; }
    void Turn(int angle) { angles.push_back(angle); }

    std::string label = "plain";
    std::vector<int> angles;
    std::vector<std::string> notes;
    std::vector<Stop> stops;
    Handle<Hinge> partner;
    Ref<Paint> paint;
    SceneEvent<int> onTurned{this};
    std::string partnerLabelAtCreation;
    size_t anglesRead = 0;
    Handle<Hinge> above;
};

void WireHinge(Hinge& hinge) {
    // The search starts at the parent, so that a hinge doesn't find itself. At the top of a tree
    // there is no parent, and the handle stays empty.
    if (const Handle<SceneNode> parent = hinge.Node().Parent())
        hinge.above = parent->GetComponentInParent<Hinge>(Inactive::Include);
}

class LoaderTest : public DataTest {
protected:
    LoaderTest() {
        TypeRegistry::Instance()
            .Add<Paint>()
            .Add<Hinge>()
            .Method("Relabel", &Hinge::Relabel)
            .Method("Turn", &Hinge::Turn)
            .Wire(WireHinge);
        WriteData("settings/red_paint.xml", R"(<Paint color="#f00" labels="warm, bright"/>)");
        // The raw string needs the delimiter "xml", since the text itself contains a bracket
        // followed by a quote. The semicolon inside 'a; b' belongs to the argument and must not
        // split the list of calls. Turn is given no argument and so receives the value of the
        // event.
        WriteData("views/house/front_door.xml", R"xml(
            <Node position="1 2 3">
              <Hinge angles="0, 90" partner="@inner" paint="RedPaint" onTurned="@inner.Turn; @inner.Relabel('a; b')">
                <stops><Stop angle="45" at="@root/Panel"/></stops>
              </Hinge>
              <Node id="inner" name="Panel"><Hinge label="inner" enabled="false"/></Node>
            </Node>)xml");
    }
};

TEST_F(LoaderTest, LoadedAndClonedTreesPointAtTheirOwnParts) {
    const Handle<SceneNode> loaded = Assets::Instantiate("House/FrontDoor");
    // The three doors come from an address, from a loaded asset and from a live component. The
    // live one is cloned before its event is invoked, so it brings along no angles from that call.
    const Handle<SceneNode> fromTemplate = Instantiate(*Assets::Get<SceneNode>("house/front_door"));
    const Handle<SceneNode> fromLive = &Instantiate(*loaded->GetComponent<Hinge>())->Node();

    for (const Handle<SceneNode>& door : {loaded, fromTemplate, fromLive}) {
        const Handle<Hinge> outer = door->GetComponent<Hinge>();
        const Handle<Hinge> inner = door->Child(0).GetComponent<Hinge>();
        EXPECT_EQ(door->Position(), (Vector3{1, 2, 3}));
        EXPECT_EQ(outer->partnerLabelAtCreation, "inner");
        EXPECT_EQ(outer->paint, Assets::Get<Paint>("RedPaint"));
        EXPECT_EQ(outer->paint->thinned, (Color{1, 0, 0, 0.5f}));
        // There are two angles in the file, so each door has to count them exactly once, even if
        // it was cloned from one that had already counted.
        EXPECT_EQ(outer->anglesRead, 2u);
        EXPECT_EQ(outer->stops.at(0).at, &inner->Node());
        EXPECT_EQ(inner->above, outer);
        EXPECT_FALSE(inner->IsEnabled());
        // If a clone's event still pointed at its source, the angle would land there and this
        // door's own inner hinge would stay empty. The inner hinge is disabled but still takes the
        // calls.
        outer->onTurned.Invoke(30);
        EXPECT_THAT(inner->angles, ElementsAre(30));
        EXPECT_EQ(inner->label, "a; b");
    }
}

TEST_F(LoaderTest, TemplatesTakeParametersAndContent) {
    WriteData("kit/test.xml", R"(<Kit>
        <Constants testCurrency="gold"/>
        <Attribute name="testSwing"><Hinge angles="$value"/></Attribute>
        <Template tag="TestBox" label="" partner="" lid="false">
          <Hinge label="$label" partner="$partner"><stops><Slot name="stops"/></stops></Hinge>
          <Node id="inner" name="Body"><Slot/></Node>
          <Node name="Lid" when="$lid"/>
        </Template>
        <Template tag="TestSafe" price="?" partner="">
          <Apply template="TestBox" label="$$${price} $testCurrency" partner="$partner" lid="true"><Slot/></Apply>
        </Template>
      </Kit>)");
    WriteData("views/vault.xml", R"(
        <TestSafe price="5" partner="@inner" testSwing="7">
          <TestBox id="inner"><Stop slot="stops" angle="9"/></TestBox>
          <Include address="House/FrontDoor" name="Exit"/>
        </TestSafe>)");

    const Handle<SceneNode> vault = Assets::Instantiate("Vault");
    const Handle<Hinge> hinge = vault->GetComponent<Hinge>();
    // Both the template and the testSwing attribute bring a Hinge for the root. They have to be
    // merged into one that holds the label of the first and the angles of the second.
    EXPECT_THAT(vault->GetComponents<Hinge>(), SizeIs(1));
    // "$$" gives a single dollar sign, "${price}" gives 5 and "$testCurrency" the constant.
    EXPECT_EQ(hinge->label, "$5 gold");
    EXPECT_THAT(hinge->angles, ElementsAre(7));
    // The id "inner" exists in the view and also within the TestBox template, on its Body. The
    // reference was written in the view, so it has to find the view's element, even though it is
    // passed down through two templates.
    EXPECT_EQ(hinge->partner->Node().Path(), "vault>Body>TestBox");
    EXPECT_EQ(hinge->partner->label, "plain");
    // The Stop names the slot "stops" and goes into the hinge's list, while the content without a
    // slot name goes into Body.
    EXPECT_EQ(hinge->partner->stops.at(0).angle, 9);
    EXPECT_TRUE(vault->Find("Lid") && vault->Find("Body/Exit/Panel") && !vault->Find("Body/TestBox/Lid"));
}

TEST_F(LoaderTest, TextMayNameAnIdWithoutReferringToIt) {
    // The type of the field decides: "@hazel" is a link for a handle, also within the JSON list,
    // but plain text for a string, a list of strings or a quoted argument.
    WriteData("views/sign.xml", R"xml(
        <Node id="hazel">
          <Hinge label="Ask @hazel, or hazel@hazel.com" partner="@hazel" onTurned="@hazel.Relabel('me@hazel')"
                 stops='[{"at": "@hazel"}]'>
            <notes><Note>@hazel~5</Note></notes>
          </Hinge>
        </Node>)xml");
    const Handle<Hinge> hinge = Assets::Instantiate("Sign")->GetComponent<Hinge>();
    EXPECT_EQ(hinge->label, "Ask @hazel, or hazel@hazel.com");
    EXPECT_THAT(hinge->notes, ElementsAre("@hazel~5"));
    EXPECT_EQ(hinge->partner, hinge);
    EXPECT_EQ(hinge->stops.at(0).at, &hinge->Node());
    hinge->onTurned.Invoke(1);
    EXPECT_EQ(hinge->label, "me@hazel");
}

TEST_F(LoaderTest, FaultsNameTheirFileAndLine) {
    std::string deep;
    for (int i = 0; i < 20000; ++i)
        deep = i < 10000 ? deep.append("<Node>") : deep.append("</Node>");
    std::string deepName;
    // The name consists of 50,000 openings and as many closings. It has to be refused by its
    // depth, as a reader that calls itself for each level could run out of stack.
    for (int i = 0; i < 50'000; ++i)
        deepName += "${";
    deepName.append(50'000, '}');
    const std::pair<std::string, const char*> cases[] = {
        {"<Hinge", "bad.xml:2: Error parsing"},
        {deep, "bad.xml:2: nested too deeply"},
        {"<Hinge label='" + deepName + "'/>", "bad.xml:2: '${' is nested too deeply"},
        {"<Hnige/>", "bad.xml:2: there is no template or component 'Hnige'"},
        {"<Node colour='red'/>", "bad.xml:2: <Node> has no attribute 'colour'"},
        {"<Hinge lable='x'/>", "bad.xml:2: Hinge has no field 'lable'"},
        {"<Hinge angles='1, x'/>", "bad.xml:2: angles.1: expected a number"},
        {"<Hinge><stops><Stop angel='1'/></stops></Hinge>", "bad.xml:2: stops.0.angel: there is no such field"},
        {"<Hinge partner='@nobody'/>", "bad.xml:2: partner: there is no Hinge at '@nobody'"},
        {"<Hinge partner='@a'/><Node id='a'/><Node id='a'/>", "bad.xml:2: more than one element has the id 'a'"},
        {"<Hinge paint='Blue'/>", "bad.xml:2: paint: there is no Paint at 'Blue'"},
        {"<Hinge onTurned='@self.Fly'/>", "bad.xml:2: onTurned: bad has no method 'Fly'"},
        {"<Hinge onTurned='Turn'/>", "bad.xml:2: onTurned: expected calls"},
        {"<Hinge label='$what'/>", "bad.xml:2: there is no parameter or constant '$what'"},
        {"<Node slot='side'/>", "bad.xml:2: there is no slot 'side'"},
        {"<Include address='bad'/>", "this expands without end"},
        {"<Doubling/>", "this expands without end"},
        {"<Hinge when='false'/>", "bad.xml:2: the attribute 'when' is reserved"},
        {"<Hinge unless='$testEmpty'/>", "bad.xml:2: the attribute 'unless' is reserved"},
        {"<Hinge><stops><Stop slot='3'/></stops></Hinge>", "bad.xml:2: the attribute 'slot' is reserved"},
        {"<Pigeonhole/>", "a parameter cannot be named 'slot'"},
        {"<Door holds='Hnige'/>", "faults.xml:6, for views/bad.xml:2: there is no template or component 'Hnige'"},
        {"<Door angles='1, x'/>", "faults.xml:6, for views/bad.xml:2: angles.1: expected a number"},
        {"<Door says='what'/>", "faults.xml:6, for views/bad.xml:2: there is no parameter or constant '$what'"},
        {"<Door><Hnige/></Door>", "views/bad.xml:2: there is no template or component 'Hnige'"},
    };
    // Doubling calls itself with twice the text: after 30 rounds it would be 2^30 letters long, so
    // the expansion has to be stopped well before that. The label "${$says}" looks up a name in
    // two steps: says='what' leads to the parameter "what", which doesn't exist.
    WriteData("kit/test_faults.xml", R"(<Kit>
        <Constants testEmpty=""/>
        <Template tag="Doubling" text="a"><Doubling text="$text$text"/></Template>
        <Template tag="Pigeonhole" slot="1"/>
        <Template tag="Door" holds="Hinge" angles="" says="testEmpty">
          <Component of="$holds" angles="$angles" label="${$says}"/><Slot/>
        </Template>
      </Kit>)");
    LogCapture log;
    for (const auto& [content, message] : cases) {
        // All cases share one address. This works because each load fails, so no finished tree
        // stands in the way of the next case.
        WriteData("views/bad.xml", "<Node>\n" + content + "</Node>");
        EXPECT_THAT([] { Assets::Instantiate("bad"); }, ThrowsMessage<DataError>(HasSubstr(message)));
    }
    // The messages were checked on the exceptions, so the logged errors are taken out without a
    // comparison.
    log.TakeErrors();
}

TEST_F(LoaderTest, RequestsCompleteInTheNextFrameEvenWhenTheyFail) {
    LogCapture log;
    WriteData("world/notes.txt", "hello");
    WriteData("art/test_addresses.xml", R"(<Addresses><Fallback prefix="Paints/" to="RedPaint"/></Addresses>)");
    const Handle<SceneNode> closing = SceneNode::Create("closing");
    const Ref<AssetOperation> text = Addressables::Load<TextAsset>("notes.txt");
    // The red paint has both labels but must be listed once. The fallback leads to the same paint,
    // so the two results can be compared below.
    const Ref<AssetOperation> labelled = Addressables::LoadAll<Paint>({"warm", "bright"});
    const Ref<AssetOperation> substitute = Addressables::Load<Paint>("Paints/Mauve");
    const Ref<AssetOperation> missing = Addressables::Load<Paint>("notes");
    const Ref<AssetOperation> door = Addressables::Instantiate("House/FrontDoor");
    // Its parent is destroyed before the request is carried out. The request then fails, but
    // without an error in the log, which holds only the one for the missing paint.
    const Ref<AssetOperation> orphan = Addressables::Instantiate("House/FrontDoor", closing);
    closing->DestroyImmediately();
    EXPECT_FALSE(text->IsDone() || missing->IsDone());

    RunFrames();
    EXPECT_EQ(text->ResultAs<TextAsset>()->Content(), "hello");
    EXPECT_EQ(labelled->Result(), Value(ListRef{substitute->Result()}));
    EXPECT_EQ(missing->Status(), TaskStatus::Failed);
    EXPECT_EQ(orphan->Status(), TaskStatus::Failed);
    EXPECT_THAT(log.TakeErrors(), ElementsAre(HasSubstr("There is no Paint at 'notes'")));

    // The operation doesn't keep the instance alive: once it is released and a frame has run, the
    // result is empty.
    EXPECT_TRUE(Addressables::ReleaseInstance(*door->ResultAs<SceneNode>()));
    RunFrames();
    EXPECT_FALSE(door->ResultAs<SceneNode>());
}

TEST_F(LoaderTest, ScenesLoadSinglyOrAdditively) {
    LogCapture log;
    WriteData("scenes/hall.xml", R"(<Scene name="Hall" index="70">
        <Node><Hinge partner="@far"/></Node>
        <Node id="far"><Hinge label="far"/></Node>
      </Scene>)");
    const Handle<SceneNode> old = SceneNode::Create("old");
    // Without a mode, a load replaces what is there. This one fails, though, and "old" has to
    // survive it.
    const Ref<SceneLoad> broken = SceneManager::LoadScene("Nowhere");
    const Ref<AssetOperation> added = Addressables::LoadScene("Hall", LoadSceneMode::Additive);
    RunFrames();
    EXPECT_THAT(log.TakeErrors(), ElementsAre(HasSubstr(broken->ErrorMessage())));
    EXPECT_TRUE(old && added->ResultAs<Scene>());
    // The partner stands in another root node, further down in the file. So the whole scene is
    // read and linked before its first component is created.
    EXPECT_EQ(SceneManager::FindComponent<Hinge>()->partnerLabelAtCreation, "far");

    // Index 70 is Hall again. The new copy replaces both the old node and the copy that was added
    // before, so the earlier result is empty although the name is the same.
    SceneManager::LoadScene(70);
    RunFrames();
    EXPECT_FALSE(old || added->ResultAs<Scene>());
    EXPECT_EQ(SceneManager::ActiveScene().Name(), "Hall");
}

} // namespace
} // namespace Engine
