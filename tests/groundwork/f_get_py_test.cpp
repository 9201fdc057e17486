/*
 * Checks that f_get_py turns Chinese characters into the capital initials of their pinyin, leaves
 * other text and the rare 𠮷 as they are, and keeps null as null.
 */
#include "groundwork/f_get_py.h"

#include <gtest/gtest.h>

TEST(PinyinTest, GivesCapitalInitials) {
    // Some characters are read by their neighbours: 调 gives T in 调漆 but D in 调拨.
    const std::pair<const char*, const char*> cases[] = {
        {"刹车片", "SCP"},          {"阿伯", "AB"},          {"长安 é。", "CA é。"},
        {"轮毂轴承", "LGZC"},       {"曹鑫淼", "CXM"},       {"粤A12345", "YA12345"},
        {"机油 5W-30", "JY 5W-30"}, {"重庆空调厂", "CQKTC"}, {"", ""},
        {"堃喆玥昇祎", "KZYSY"},    {"曾单𠮷", "ZD𠮷"},      {"减震弹簧", "JZTH"},
        {"四轮校正调漆", "SLJZTQ"}, {"调拨", "DB"},          {"驾校翟覃", "JXZQ"},
    };
    for (const auto& [text, initials] : cases)
        EXPECT_EQ(f_get_py(text).text().toStdString(), initials) << text;
    EXPECT_TRUE(f_get_py(Null).isNull());
}
