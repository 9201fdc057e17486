/*
 * Checks small text helpers and the keyboard functions. The text tests feed tables of inputs to
 * one function at a time, with null and empty texts among them, because the functions answer null
 * differently: some return null, others an empty text or a space. The last test needs a real
 * window and looks at the keyboard layout of the running thread.
 */
#include "common/keyboard.h"
#include "common/texts.h"
#include "runtime/window/window.h"
#include "tests/support/testdesk.h"

TEST(Texts, LoseTheTrailerOfTheDatabase) {
    // The line break before the trailer is kept; what follows the trailer goes with it.
    EXPECT_EQ(gf_remove_error_msg("列名无效。\r\nNo changes made to database.\r\nupdate").text(), "列名无效。\r\n");
    EXPECT_EQ(gf_remove_error_msg("no changes made to database.").text(), "no changes made to database.");
    EXPECT_TRUE(gf_remove_error_msg(Null).isNull());
}

TEST(Texts, AreEscapedCharacterByCharacter) {
    EXPECT_EQ(gf_report_scan_string("it's a~b").text(), "it~'s a~~b");
    EXPECT_EQ(gf_report_scan_string("'~").text(), "~'~~");
    EXPECT_EQ(gf_report_scan_string("亊").text(), "亊"); // its second GBK byte is that of a tilde
    EXPECT_TRUE(gf_report_scan_string(Null).isNull());
}

TEST(Texts, BecomeTidyPartsOfPatterns) {
    // Spaces and percent signs are stripped from both ends and inner runs shrink to one sign.
    // Where nothing is left the result is a single space, not an empty text.
    const std::pair<const char*, const char*> cases[] = {{"  %%a%%b%%  ", "a%b"},
                                                         {"%abc%", "abc"},
                                                         {"a%%", "a"},
                                                         {"a", "a"},
                                                         {"%", " "},
                                                         {"%%%", " "},
                                                         {"", " "},
                                                         {"   ", " "}};
    for (const auto& [text, tidy] : cases)
        EXPECT_EQ(gf_delete_percent(text).text(), tidy) << text;
    EXPECT_EQ(gf_delete_percent(Null).text(), " ");
}

TEST(Texts, AreSplitAtCommasAndSemicolons) {
    const std::string longPiece(30000, 'x');
    // Pieces are trimmed and empty ones between separators count. A separator at the very end adds
    // no piece, but one followed by a space does: "a, " gives "a" and "".
    const std::pair<std::string, std::vector<std::string>> cases[] = {
        {"a,b;c", {"a", "b", "c"}},
        {" a , b ", {"a", "b"}},
        {"a,,b", {"a", "", "b"}},
        {"a,b,", {"a", "b"}},
        {",a", {"", "a"}},
        {"a, ", {"a", ""}},
        {"", {}},
        {longPiece, {longPiece}},
    };
    for (const auto& [text, pieces] : cases) {
        // A fresh list for each case, since the function doesn't shorten the one it gets.
        std::vector<String> list;
        EXPECT_EQ(gf_parsestringtoarray(text.c_str(), list), 1);
        ASSERT_EQ(list.size(), pieces.size()) << text;
        for (size_t i = 0; i < pieces.size(); ++i)
            EXPECT_EQ(list[i].text().toStdString(), pieces[i]);
    }
    // Only the first element is overwritten; the old second and third stay, so a caller who reuses
    // a list can't rely on its size.
    std::vector<String> list{"1", "2", "3"};
    gf_parsestringtoarray("a", list);
    EXPECT_EQ(list[2].text(), "3");
}

TEST(Texts, AreShiftedByteByByte) {
    // Outer spaces are dropped, then each GBK byte becomes one character: two for 车 and one for a.
    EXPECT_EQ(gf_ascii(" 车a ").text().size(), 3);
    // The shift is measured on 'x' rather than written down, then expected on 0xB3, the first GBK
    // byte of 车.
    const int offset = 'x' - gf_ascii("x").text()[0].unicode();
    EXPECT_GT(offset, 0);
    EXPECT_EQ(gf_ascii("车").text()[0].unicode(), 0xB3 - offset);
    EXPECT_EQ(gf_ascii(Null).text(), "");
}

TEST(KeyCharacters, TypeWhatIsPrintedOnThem) {
    // Letters turn into capitals for flags 1 but not for 2 or 3. The keypad codes 96, 105 and 106
    // type the same character whatever the flags here, and keys without a character give an empty
    // text.
    const struct {
        int key, flags;
        const char* typed;
    } cases[] = {{65, 0, "a"},   {65, 1, "A"},  {90, 3, "z"},  {65, 2, "a"},  {50, 1, "@"}, {48, 1, ")"},
                 {32, 1, " "},   {96, 1, "0"},  {105, 0, "9"}, {106, 1, "*"}, {110, 0, ""}, {222, 1, "\""},
                 {220, 0, "\\"}, {186, 1, ":"}, {13, 0, ""},   {9, 0, ""},    {112, 0, ""}};
    for (const auto& [key, flags, typed] : cases)
        EXPECT_EQ(gf_keyboard(key, flags).text(), typed) << key << ' ' << flags;
    // Null flags count like 1 here, not like 0.
    EXPECT_EQ(gf_keyboard(65, Null).text(), "A");
    EXPECT_EQ(gf_keyboard(Null, 0).text(), "");
}

TEST(KeyCharacters, InputMethodIsSwitchedOnlyWhenItMust) {
    const Window window;
    // Each state is asked for twice, so that the second call meets a layout that already fits and
    // must leave it alone.
    for (const bool chinese : {true, true, false, false}) {
        (chinese ? gf_changtochinese : gf_changtoenglish)(window);
        EXPECT_EQ(ImmIsIME(GetKeyboardLayout(0)), chinese);
        EXPECT_EQ(window.inputMethodHints().testFlag(Qt::ImhPreferLatin), !chinese);
    }
}
