/*
 * Builds short codes from Chinese text: as a rule one capital per character, taken from its
 * pinyin, so that 中 gives Z. f_get_py() walks the text and prefers the table of words; initial()
 * reads the other characters with ICU, whose rules load once in the background. followWithPinyin()
 * keeps the column pycode in step with a column being typed into.
 */
#include "groundwork/f_get_py.h"

#include "runtime/values/functions.h"
#include "runtime/view/datawindow.h"

#include <QHash>
#include <algorithm>
#include <future>
#include <unicode/translit.h>

namespace {
// Where a character reads otherwise than it does alone. The first that fits counts.
const std::pair<QString, QString> words[] = {
    {"重庆", "CQ"}, {"银行", "YH"}, {"商行", "SH"}, {"支行", "ZH"}, {"分行", "FH"}, {"厦门", "XM"}, {"黄埔", "HP"},
    {"番禺", "PY"}, {"西藏", "XZ"}, {"会计", "KJ"}, {"伺服", "SF"}, {"门槛", "MK"}, {"泊车", "BC"}, {"校正", "JZ"},
    {"校准", "JZ"}, {"校验", "JY"}, {"调校", "TJ"}, {"调拨", "DB"}, {"调度", "DD"}, {"调换", "DH"}, {"调", "T"},
    {"弹", "T"},    {"长", "C"},    {"曾", "Z"},    {"翟", "Z"},    {"覃", "Q"},
};

using Readings = std::unique_ptr<const icu::Transliterator>;

// The first call starts the loading and returns at once, so preparePinyin() can be called early;
// get() in initial() waits for the end. A failure leaves a null pointer, and characters then stand
// for themselves.
const std::shared_future<Readings>& readings() {
    static const std::shared_future<Readings> loading = std::async(std::launch::async, [] {
        UErrorCode status = U_ZERO_ERROR;
        return Readings(icu::Transliterator::createInstance("[:Han:] Han-Latin; Latin-ASCII", UTRANS_FORWARD, status));
    });
    return loading;
}

QString initial(char32_t character) {
    static QHash<char32_t, QString> known;
    // Empty means not looked up yet. The reference stays valid since nothing else is inserted
    // before it is filled.
    QString& result = known[character];
    if (!result.isEmpty())
        return result;
    icu::UnicodeString syllable{UChar32(character)};
    if (const Readings& pinyin = readings().get())
        pinyin->transliterate(syllable);
    const QChar first(syllable.charAt(0));
    return result = first.unicode() < 128 ? first.toUpper() : QString::fromUcs4(&character, 1);
}
} // namespace

void preparePinyin() { readings(); }

String f_get_py(const String& text) {
    if (text.isNull())
        return Null;
    const QString read = text.text();
    QString result;
    for (qsizetype i = 0; i < read.size();) {
        if (read[i] < QChar(0x2E80)) {
            result += read[i++];
            continue;
        }
        const QStringView rest = QStringView(read).sliced(i);
        // The order of the table matters: 调拨 must stand before 调, or its code would start with T
        // instead of D.
        const auto word = std::find_if(std::begin(words), std::end(words), [&](const auto& each) {
            return each.first[0] == rest[0] && rest.startsWith(each.first);
        });
        if (word != std::end(words)) {
            result += word->second;
            i += word->first.size();
        } else {
            // A character beyond U+FFFF takes two units and must be read as one.
            const bool isPair = rest[0].isHighSurrogate() && rest.size() > 1;
            result += initial(isPair ? QChar::surrogateToUcs4(rest[0], rest[1]) : rest[0].unicode());
            i += isPair ? 2 : 1;
        }
    }
    return result;
}

void followWithPinyin(DataWindow& dw, const QString& name) {
    struct Before { // the name was typed into
        long row = 0;
        String code;
        ItemStatus status = New;
        quint64 version = 0; // of the rows since; another one: something else has been entered, too
    };
    dw.editchanged +=
        [&dw, name, before = std::make_shared<Before>()](long row, const DwObject& field, const String& text) {
            if (field.name != name)
                return;
            const int column = dw.definition()->column("pycode");
            const int room = dw.definition()->columns[size_t(column - 1)].size;
            // The first change in a row, or the first since other entries, records what to return
            // to.
            if (row != before->row || dw.context().version() != before->version)
                *before = {row, dw.GetItemString(row, column), dw.GetItemStatus(row, 0)};
            const bool isTakenBack = !dw.isEditing();
            dw.SetItem(row, column, isTakenBack ? before->code : Left(f_get_py(text), room));
            if (isTakenBack && !isModified(before->status))
                dw.SetItemStatus(row, 0, Buffer::Primary, before->status);
            // SetItem() above changes the version itself; without this the next key would record
            // the new code as the old one.
            before->version = dw.context().version();
        };
}
