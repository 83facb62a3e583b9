/*
 * Looks up installed fonts by file name and chooses the font that draws a piece of text. `Find`
 * goes through `TryFind` and `FindFont` to a list of files that is built on the first lookup. If
 * that fails, it turns to the default family and at last to the first of the `Fallbacks`, which
 * `FontFor` also searches for characters that a family lacks. The results are kept in static maps
 * without a lock, so lookups must not run on several threads at once.
 */
#include "engine/text/font_family.h"

#include "engine/text/font.h"
#include "engine/text/segmentation.h"
#include "runtime/console.h"
#include "runtime/format.h"

#include <map>
#include <set>

namespace Engine {
namespace {

namespace fs = std::filesystem;

constexpr std::string_view fontFolders[] = {"/usr/share/fonts", "/usr/local/share/fonts", "/system/fonts"};
constexpr std::string_view fallbackNames[] = {"DejaVuSans", "NotoSans", "NotoSansCJK"};

/// Finds all installed font files. The keys are the file names without their extensions.
std::map<std::string, fs::path> ListFontFiles() {
    std::map<std::string, fs::path> files;
    // With an error code, a missing folder yields the end iterator instead of an exception, so the
    // search goes on with the next folder. `emplace` keeps the first file of a name, so earlier
    // folders take precedence.
    for (const std::string_view folder : fontFolders) {
        std::error_code error;
        for (fs::recursive_directory_iterator entry(folder, error), end; entry != end; entry.increment(error)) {
            const fs::path extension = entry->path().extension();
            if (extension == ".otf" || extension == ".ttf" || extension == ".ttc")
                files.emplace(entry->path().stem(), entry->path());
        }
    }
    return files;
}

const Font* FindFont(const std::string& stem) {
    static const std::map<std::string, fs::path> files = ListFontFiles();
    static std::map<std::string, std::unique_ptr<Font>> opened;
    const auto file = files.find(stem);
    if (file == files.end())
        return nullptr;
    // The map owns the fonts, so the returned pointers stay valid until the program ends. A file
    // that can't be opened leaves a null entry, and the next call tries again.
    std::unique_ptr<Font>& font = opened[stem];
    if (!font)
        font = Font::Open(file->second);
    return font.get();
}

void ReportMissing(std::string_view name) {
    static std::set<std::string, std::less<>> reported;
    if (reported.emplace(name).second)
        Console::LogWarning(Format("The font '{0}' is not installed", name));
}

} // namespace

const FontFamily& FontFamily::Find(std::string_view name) {
    if (const FontFamily* family = TryFind(name))
        return *family;
    ReportMissing(name);
    // `Default` calls this function while it initialises its static variable. Calling `Default`
    // from here for the same name would enter that initialisation again, so the default name goes
    // on to the fallbacks.
    if (name != defaultName)
        return Default();
    if (Fallbacks().empty())
        throw IoError("No font for text is installed. Debian has one in fonts-inter.");
    return *Fallbacks().front();
}

const FontFamily& FontFamily::Default() {
    static const FontFamily& family = Find(defaultName);
    return family;
}

const Font* FontFamily::EmojiFont() {
    static const Font* const font = [] {
        const std::string name = "NotoColorEmoji";
        const Font* found = FindFont(name);
        if (!found)
            ReportMissing(name);
        return found;
    }();
    return font;
}

void FontFamily::RequireInstalled() {
    Default();
    if (!EmojiFont())
        throw IoError("The font for pictures is not installed. Debian has it in fonts-noto-color-emoji.");
}

// `TryFind` only stores families that have a regular font, so `fonts[0]` isn't null in them.
const Font& FontFamily::Styled(FontStyle style) const {
    const Font* font = fonts.at(static_cast<size_t>(style));
    return font ? *font : *fonts[0];
}

const Font& FontFamily::FontFor(std::u16string_view grapheme, FontStyle style) const {
    const char32_t first = FirstCodePoint(grapheme);
    const Font& ownFont = Styled(style);
    if (ownFont.HasCharacter(first) && !AsksForEmojiPicture(grapheme))
        return ownFont;
    // This is also reached if the family has the character, but the grapheme asks for a picture.
    if (EmojiFont() && EmojiFont()->HasCharacter(first))
        return *EmojiFont();
    for (const FontFamily* fallback : Fallbacks()) {
        for (const FontStyle candidateStyle : {style, FontStyle::Normal}) {
            if (fallback->Styled(candidateStyle).HasCharacter(first))
                return fallback->Styled(candidateStyle);
        }
    }
    return ownFont;
}

const FontFamily* FontFamily::TryFind(std::string_view name) {
    static std::map<std::string, FontFamily, std::less<>> families;
    if (const auto known = families.find(name); known != families.end())
        return &known->second;

    const std::string stem(name);
    const Font* regular = FindFont(stem + "-Regular");
    if (!regular)
        regular = FindFont(stem);
    // This excludes emoji fonts such as NotoColorEmoji.
    if (!regular || regular->HasColors())
        return nullptr;
    // The entry is created only after a regular font is found. The order below must match
    // `FontStyle`: `Bold | Italic` is 1 | 2 = 3, the last element. Missing styles are stored as
    // null.
    FontFamily& family = families[stem];
    family.fonts = {regular, FindFont(stem + "-Bold"), FindFont(stem + "-Italic"), FindFont(stem + "-BoldItalic")};
    return &family;
}

const std::vector<const FontFamily*>& FontFamily::Fallbacks() {
    static const std::vector<const FontFamily*> installed = [] {
        std::vector<const FontFamily*> found;
        for (const std::string_view name : fallbackNames) {
            if (const FontFamily* family = TryFind(name))
                found.push_back(family);
        }
        return found;
    }();
    return installed;
}

} // namespace Engine
