/*
 * Opens the views with their preview data and checks that their texts are translated, legible and
 * uncut. The texts are first gathered from the XML of the views and the kit, and turned into a
 * made-up translation that is longer and carries a mark. Words shown without the mark must then
 * come from the sample data, or else no translation reached them. The language has to be in place
 * before the first of these views opens.
 */
#include "engine/canvas/rect_transform.h"
#include "engine/data/type_registry.h"
#include "engine/data/xml_element.h"
#include "engine/render/screen.h"
#include "engine/scene/scene_manager.h"
#include "engine/text/text.h"
#include "game/boot/game_registration.h"
#include "game/common/badges/badge_controller.h"
#include "game/common/ui/view_preview.h"
#include "runtime/files.h"
#include "runtime/regex.h"
#include "runtime/text.h"
#include "tests/engine/engine_fixture.h"
#include "tests/foundation/scoped_language.h"
#include "tests/journeys/contrast.h"
#include "tests/journeys/journey_driver.h"
#include "ui/widgets/abstract_widget_populator.h"

namespace Pellory {
namespace {

std::filesystem::path ViewFolder() {
    return ShippedDataFolder() / "views";
}

std::vector<std::filesystem::path> FilesIn(const std::filesystem::path& folder) {
    std::vector<std::filesystem::path> files;
    for (const auto& file : std::filesystem::recursive_directory_iterator(folder)) {
        if (file.path().extension() == ".xml")
            files.push_back(file.path());
    }
    return files;
}

/// The texts in the XML of the views. `data` has the preview data and the options of dropdowns, and `fixed` has all
/// other texts.
class WrittenTexts {
public:
    // Walks the element and its children. A preview that doesn't start with a brace isn't parsed
    // as JSON, and counts as a fixed text like other attributes.
    void Collect(const XmlElement& element) {
        for (const auto& [name, value] : element.attributes) {
            if (value.starts_with('{') && (name == "preview" || name == "designerData"))
                CollectData(Json::Parse(value));
            else if (name == "options")
                data.AddAll(Split(value, ", "));
            else
                fixed.Add(value);
        }
        for (const XmlElement& child : element.children)
            Collect(child);
    }

    /// Returns a sheet with made-up German translations. Each translation is the English text with an invisible mark
    /// before it, lengthened by a third.
    std::string Translations() const {
        std::string sheet = "Key,German [de]\n";
        for (const std::string& text : fixed) {
            // Quotes are doubled, as CSV needs inside a quoted field.
            const std::string quoted = ReplaceAll(text, "\"", "\"\"");
            std::string more;
            // Each sixth added character is a space, so that a long text can still wrap. A text of
            // 24 bytes gets 8 more: "eeeee ee".
            while (more.size() < text.size() / 3)
                more += more.size() % 6 == 5 ? ' ' : 'e';
            sheet += Format("\"{0}\",\"{1}{0}{2}\"\n", quoted, mark, more);
        }
        return sheet;
    }

    /// Whether this text should have been translated, but wasn't. Preview data and the options of dropdowns needn't be
    /// translated.
    bool IsUntranslated(const std::string& text) const {
        static const Regex letters("[A-Za-z]{2}");
        // Two letters in a row count as a word, so "12,480" or "5k" pass. The mark may stand
        // anywhere, as a shown text can be put together from several. Sample data must match as a
        // whole.
        return letters.IsMatch(text) && text.find(mark) == std::string::npos && !data.Contains(text);
    }

    static bool IsCut(const Text& label) {
        return label.GetText().find(mark) != std::string::npos && label.Layout().IsTruncated();
    }

private:
    // The word joiner has no width, so it doesn't change the look of a text.
    static constexpr std::string_view mark = "\u2060";

    // Goes down through lists and dictionaries. Keys of dictionaries and values other than texts
    // are left out.
    void CollectData(const Value& value) {
        if (value.IsText())
            data.Add(value.AsText());
        if (value.IsList()) {
            for (const Value& item : value.AsList())
                CollectData(item);
        }
        if (value.IsDictionary()) {
            for (const auto& [_, member] : value.AsDictionary())
                CollectData(member);
        }
    }

    HashSet<std::string> fixed;
    HashSet<std::string> data;
};

class PreviewTest : public EngineTest {
protected:
    PreviewTest() { RegisterGameTypes(TypeRegistry::Instance()); }
    // These are statics that outlive the test, so they are reset for the tests that follow.
    ~PreviewTest() override {
        AbstractWidgetPopulator::useDesignerData = false;
        BadgeController::BadgeDriverDataSourcesAvailable = true;
    }

    void Open(const std::string& address) {
        ViewPreview::Open(address);
        RunFrames();
        player.WaitForView(address);
    }

    static void ExpectLegibleTexts() {
        for (const Contrast& contrast : Contrast::Measure())
            EXPECT_TRUE(contrast.IsEnough())
                << contrast.ratio << " at size " << contrast.fontSize << ": " << contrast.text;
    }

    /// Whether a round button lies completely between the left and the right side of the screen.
    static bool IsWithinSides(std::string_view label) {
        const SceneNode& button = JourneyDriver::Find(label);
        const float radius = button.GetComponent<RectTransform>()->LocalRect().width / 2;
        const float x = InputDriver::PointOf(button).x;
        // With a width of 100 on a screen 1,000 wide, the centre may lie from 50 to 950.
        return x >= radius && x + radius <= Screen::Size().ToFloat().x;
    }

    JourneyDriver player{[this](double seconds) { RunSeconds(seconds); }};
};

TEST_F(PreviewTest, TheGalleryShowsTheKit) {
    // The cell can't be previewed on its own, and opening it must fail instead of showing nothing.
    EXPECT_THROW(ViewPreview::Open("Kit/GalleryCell"), ArgumentError);

    Open("Kit/Gallery");
    EXPECT_TRUE(player.Sees("1,250"));
    for (const auto& [tab, text] :
         {std::pair{"Cards", "Masonry"}, {"Controls", "2,400"}, {"Fields", "Newest First"}, {"Texts", "12,480"}}) {
        player.Tap(tab);
        EXPECT_TRUE(player.Sees(text)) << text;
        player.SaveScreenshot("gallery_" + ToLower(tab));
        ExpectLegibleTexts();
    }
}

TEST_F(PreviewTest, EveryFrameHasPreviewDataAndShowsItTranslatedLegibleAndWithinTheScreen) {
    // Matches a file whose first element, after spaces and comments, is one of these four. Such a
    // view must have a preview, while other files may go without and are skipped.
    static const Regex frame("^\\s*(<!--.*?-->\\s*)*<(Dialog|Screen|Popup|Confirmation)\\b");
    WrittenTexts written;
    for (const std::filesystem::path& folder : {ViewFolder(), ShippedDataFolder() / "kit"}) {
        for (const std::filesystem::path& file : FilesIn(folder))
            written.Collect(XmlElement::Parse(ReadFile(file), file.string()));
    }
    const ScopedLanguage language("de", written.Translations());

    for (const std::filesystem::path& file : FilesIn(ViewFolder())) {
        // The address is the path below the views folder without its extension, so "views/a/b.xml"
        // gives "a/b".
        const std::string address = file.lexically_relative(ViewFolder()).replace_extension().generic_string();
        SCOPED_TRACE(address);
        const std::string source = ReadFile(file);
        const bool hasPreview = source.find("preview=") != std::string::npos;
        EXPECT_TRUE(hasPreview || !frame.IsMatch(source));
        if (!hasPreview)
            continue;
        Open(address);
        EXPECT_THAT(player.ShownTexts(), testing::Not(testing::IsEmpty()));
        for (const std::string& text : player.ShownTexts())
            EXPECT_FALSE(written.IsUntranslated(text)) << text;
        // Whether a text is cut is judged after movements have ended, as the layout may still
        // change until then.
        player.Settle();
        for (const Handle<Text>& label : SceneManager::FindComponents<Text>())
            EXPECT_FALSE(WrittenTexts::IsCut(*label)) << label->GetText();
        EXPECT_TRUE(!player.Sees("Close") || IsWithinSides("Close"));
        ExpectLegibleTexts();
    }
}

} // namespace
} // namespace Pellory
