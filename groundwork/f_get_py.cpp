#include "groundwork/f_get_py.h"

#include <QHash>
#include <unicode/translit.h>

namespace {
// Where a character reads otherwise than it does alone.
const std::pair<const char*, const char*> words[] = {
    {"重庆", "CQ"}, {"空调", "KT"}, {"调节", "TJ"}, {"调整", "TZ"}, {"银行", "YH"}, {"厦门", "XM"},
    {"黄埔", "HP"}, {"伺服", "SF"}, {"门槛", "MK"}, {"泊车", "BC"}, {"长", "C"},    {"曾", "Z"},
};

QString initial(char32_t character) {
    static QHash<char32_t, QString> known;
    QString& result = known[character];
    if (!result.isEmpty())
        return result;
    static const std::unique_ptr<icu::Transliterator> pinyin = [] {
        UErrorCode status = U_ZERO_ERROR;
        return std::unique_ptr<icu::Transliterator>(
            icu::Transliterator::createInstance("[:Han:] Han-Latin; Latin-ASCII", UTRANS_FORWARD, status));
    }();
    icu::UnicodeString syllable{UChar32(character)};
    if (pinyin)
        pinyin->transliterate(syllable);
    const QChar first(syllable.charAt(0));
    return result = first.unicode() < 128 ? first.toUpper() : QString::fromUcs4(&character, 1);
}
} // namespace

String f_get_py(const String& text) {
    if (text.isNull())
        return Null;
    QString read = text.text(), result;
    for (const auto& [word, initials] : words)
        read.replace(QString::fromUtf8(word), QString::fromLatin1(initials));
    for (const char32_t character : read.toUcs4())
        result += character < 0x2E80 ? QString::fromUcs4(&character, 1) : initial(character);
    return result;
}
