#include "runtime/culture.h"

#include "runtime/date_time.h"
#include "runtime/dictionary.h"
#include "runtime/text.h"
#include "runtime/unicode.h"
#include "runtime/value.h"

#include <unicode/coll.h>
#include <unicode/decimfmt.h>
#include <unicode/dtptngen.h>
#include <unicode/gregocal.h>
#include <unicode/smpdtfmt.h>

#include <algorithm>

namespace Engine {
namespace {

icu::UnicodeString ToIcu(std::string_view text) {
    return icu::UnicodeString::fromUTF8({text.data(), static_cast<int32_t>(text.size())});
}

std::string FromIcu(const icu::UnicodeString& text) {
    std::string result;
    return text.toUTF8String(result);
}

icu::Locale LocaleOf(const std::string& name) {
    return icu::Locale(name.empty() ? "en_US" : name.c_str());
}

void Check(UErrorCode status) {
    if (U_FAILURE(status))
        throw Error(std::string("Culture data is unavailable: ") + u_errorName(status));
}

bool IsKnownLanguage(const icu::Locale& locale) {
    return !locale.isBogus() && *locale.getISO3Language() != '\0';
}

PercentPlace PercentPlaceOf(const icu::Locale& locale) {
    UErrorCode status = U_ZERO_ERROR;
    const std::unique_ptr<icu::NumberFormat> format(icu::NumberFormat::createPercentInstance(locale, status));
    Check(status);
    icu::UnicodeString sample;
    // This is a text such as "50%", "50 %" or "%50".
    format->format(0.5, sample);
    if (!IsDigit(sample[0]))
        return PercentPlace::BeforeNumber;
    return IsWhiteSpace(sample[2]) ? PercentPlace::AfterSpace : PercentPlace::AfterNumber;
}

NumberFormat NumberFormatOf(icu::Locale locale) {
    using Symbols = icu::DecimalFormatSymbols;
    UErrorCode status = U_ZERO_ERROR;
    // Uses the separators that go with the digits 0 to 9, even if the language has digits of its own.
    locale.setKeywordValue("numbers", "latn", status);
    const std::unique_ptr<icu::NumberFormat> format(icu::NumberFormat::createInstance(locale, status));
    Check(status);
    const auto& decimal = dynamic_cast<const icu::DecimalFormat&>(*format);
    const Symbols& symbols = *decimal.getDecimalFormatSymbols();

    NumberFormat result;
    result.numberGroupSeparator = FromIcu(symbols.getSymbol(Symbols::kGroupingSeparatorSymbol));
    result.numberDecimalSeparator = FromIcu(symbols.getSymbol(Symbols::kDecimalSeparatorSymbol));
    // India writes 12,34,567, so the last group can have another size than the leading ones.
    result.groupSize = decimal.getGroupingSize();
    const int secondarySize = decimal.getSecondaryGroupingSize();
    result.leadingGroupSize = secondarySize > 0 ? secondarySize : result.groupSize;
    result.percentPlace = PercentPlaceOf(locale);
    return result;
}

/// The key under which an ICU object is cached. Such objects take far longer to create than to use.
std::string CacheKeyOf(const icu::Locale& locale, std::string_view pattern) {
    return std::string(locale.getName()) + "/" + std::string(pattern);
}

std::shared_ptr<icu::DateFormat> MakeFormat(const icu::UnicodeString& pattern, const icu::Locale& locale) {
    UErrorCode status = U_ZERO_ERROR;
    icu::GregorianCalendar calendar(*icu::TimeZone::getGMT(), locale, status);
    // By default, ICU uses the Julian calendar for dates before 1582.
    calendar.setGregorianChange(U_DATE_MIN, status);
    auto format = std::make_shared<icu::SimpleDateFormat>(pattern, locale, status);
    Check(status);
    format->setCalendar(calendar);
    return format;
}

std::string WriteIcuPattern(const DateTime& date, const icu::UnicodeString& pattern, const icu::Locale& locale) {
    thread_local Dictionary<std::string, std::shared_ptr<icu::DateFormat>> formats;
    std::shared_ptr<icu::DateFormat>& format = formats[CacheKeyOf(locale, FromIcu(pattern))];
    if (!format)
        format = MakeFormat(pattern, locale);
    icu::UnicodeString text;
    format->format((date - DateTime::UnixEpoch()).TotalMilliseconds(), text);
    // Replaces the narrow no-break space that ICU writes before AM and PM with a normal space.
    return ReplaceAll(FromIcu(text), "\u202F", " ");
}

icu::UnicodeString BestPattern(const char* skeleton, const icu::Locale& locale) {
    UErrorCode status = U_ZERO_ERROR;
    const std::unique_ptr<icu::DateTimePatternGenerator> patterns(
        icu::DateTimePatternGenerator::createInstance(locale, status));
    Check(status);
    return patterns->getBestPattern(skeleton, status);
}

/// Writes the date with the parts that `skeleton` lists, such as "yMd". The locale decides their order and separators.
std::string WriteSkeleton(const DateTime& date, const char* skeleton, const icu::Locale& locale) {
    thread_local Dictionary<std::string, icu::UnicodeString> patterns;
    icu::UnicodeString& pattern = patterns[CacheKeyOf(locale, skeleton)];
    if (pattern.isEmpty())
        pattern = BestPattern(skeleton, locale);
    return WriteIcuPattern(date, pattern, locale);
}

/// Returns the end of the word whose first letter is directly before `position`.
size_t EndOfWord(std::string_view text, size_t position) {
    size_t end = position;
    for (size_t next = position; next < text.size(); end = next) {
        const char32_t c = ReadAndAdvance(text, next);
        if (!IsLetter(c) && !IsDigit(c) && c != U'\'')
            break;
    }
    return end;
}

/// Returns one part of the date as a text. In a custom date format, this part is a letter that is repeated `length`
/// times: "MMM" stands for the short name of the month.
std::string WriteDatePart(const DateTime& date, char letter, int length, const std::string& cultureName) {
    const auto writeNumber = [&](int64_t number) { return FormatNumber(number, std::string(length, '0')); };
    const auto writeName = [&](const char* pattern) { return WriteIcuPattern(date, pattern, LocaleOf(cultureName)); };
    switch (letter) {
    case 'y': return writeNumber(length <= 2 ? date.Year() % 100 : date.Year());
    case 'M': return length <= 2 ? writeNumber(date.Month()) : writeName(length == 3 ? "MMM" : "MMMM");
    case 'd': return length <= 2 ? writeNumber(date.Day()) : writeName(length == 3 ? "EEE" : "EEEE");
    case 'H': return writeNumber(date.Hour());
    case 'h': return writeNumber((date.Hour() + 11) % 12 + 1);
    case 'm': return writeNumber(date.Minute());
    case 's': return writeNumber(date.Second());
    case 'f': {
        const std::string sevenDecimals = FormatNumber(date.Ticks() % TimeSpan::ticksPerSecond, "D7");
        return sevenDecimals.substr(0, length);
    }
    case 't': return writeName("a");
    default: return std::string(length, letter);
    }
}

std::string WriteCustomDate(const DateTime& date, std::string_view format, const std::string& cultureName) {
    std::string text;
    while (!format.empty()) {
        const char first = format[0];
        if (first == '\'') {
            const size_t end = format.find('\'', 1);
            if (end == std::string_view::npos)
                throw FormatError("A quote in a date format is not closed");
            text += format.substr(1, end - 1);
            format.remove_prefix(end + 1);
        } else {
            const size_t repetitions = std::min(format.find_first_not_of(first), format.size());
            text += WriteDatePart(date, first, static_cast<int>(repetitions), cultureName);
            format.remove_prefix(repetitions);
        }
    }
    return text;
}

} // namespace

const Culture& Culture::Invariant() {
    static const Culture invariant;
    return invariant;
}

Culture Culture::ForLanguage(std::string_view code) {
    icu::Locale locale(ReplaceAll(code, "-", "_").c_str());
    if (!IsKnownLanguage(locale))
        throw ArgumentError("'" + std::string(code) + "' is not a known culture");
    UErrorCode status = U_ZERO_ERROR;
    // If the code has no region, adds the most likely one. For example, "en" then gets the name "en-US".
    locale.addLikelySubtags(status);
    Culture culture;
    const std::string region = locale.getCountry();
    culture.name = locale.getLanguage() + (region.empty() ? "" : "-" + region);
    culture.numberFormat = NumberFormatOf(locale);
    return culture;
}

std::string Culture::ToUpper(std::string_view text) const {
    return FromIcu(ToIcu(text).toUpper(LocaleOf(name)));
}

std::string Culture::ToLower(std::string_view text) const {
    return FromIcu(ToIcu(text).toLower(LocaleOf(name)));
}

std::string Culture::ToTitleCase(std::string_view text) const {
    std::string result;
    for (size_t start = 0; start < text.size();) {
        size_t restStart = start;
        const char32_t firstCharacter = ReadAndAdvance(text, restStart);
        const bool beginsWord = IsLetter(firstCharacter);
        const size_t end = beginsWord ? EndOfWord(text, restStart) : restStart;
        const std::string_view wordOrSeparator = text.substr(start, end - start);
        // A word in capitals stays as it is, because it may be an abbreviation, such as USA.
        const bool hasNoSmallLetters = wordOrSeparator == ToUpper(wordOrSeparator);
        if (hasNoSmallLetters)
            result += wordOrSeparator;
        else
            result += ToUpper(text.substr(start, restStart - start)) + ToLower(text.substr(restStart, end - restStart));
        start = end;
    }
    return result;
}

int Culture::Compare(std::string_view a, std::string_view b, bool ignoreCase) const {
    thread_local Dictionary<std::string, std::shared_ptr<icu::Collator>> collators;
    UErrorCode status = U_ZERO_ERROR;
    std::shared_ptr<icu::Collator>& collator = collators[name];
    if (!collator)
        collator.reset(icu::Collator::createInstance(LocaleOf(name), status));
    Check(status);
    collator->setStrength(ignoreCase ? icu::Collator::SECONDARY : icu::Collator::TERTIARY);
    return collator->compare(ToIcu(a), ToIcu(b), status);
}

std::string Culture::FormatDate(const DateTime& date, std::string_view format) const {
    // A single letter is a standard format. With 'F', 'G' and 'T', the time has seconds, but not with 'f', 'g' and 't'.
    if (format.size() > 1)
        return WriteCustomDate(date, format, name);
    const bool isInvariant = name.empty();
    const auto writeLocalized = [&](const char* skeleton, std::string_view invariantFormat) {
        return isInvariant ? FormatDate(date, invariantFormat) : WriteSkeleton(date, skeleton, LocaleOf(name));
    };
    const auto writeDayAndTime = [&](const char* dayFormat, const char* timeFormat) {
        return FormatDate(date, dayFormat) + " " + FormatDate(date, timeFormat);
    };
    switch (format.empty() ? 'G' : format[0]) {
    case 'd': return writeLocalized("yMd", "MM/dd/yyyy");
    case 'D': return writeLocalized("yMMMMEEEEd", "dddd, dd MMMM yyyy");
    case 't': return writeLocalized("jm", "HH:mm");
    case 'T': return writeLocalized("jms", "HH:mm:ss");
    case 'M': return writeLocalized("MMMMd", "MMMM dd");
    case 'f': return writeDayAndTime("D", "t");
    case 'F': return writeDayAndTime("D", "T");
    case 'g': return writeDayAndTime("d", "t");
    case 'G': return writeDayAndTime("d", "T");
    case 's': return FormatDate(date, "yyyy-MM-ddTHH:mm:ss");
    case 'o': return FormatDate(date.ToUniversalTime(), "yyyy-MM-ddTHH:mm:ss.fffffffZ");
    default: throw FormatError("'" + std::string(format) + "' is not a date format");
    }
}

} // namespace Engine
