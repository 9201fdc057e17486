/*
 * Checks the company details printed at the head of reports, which come from two sources: the
 * table fb_khzl and app.ini in the current directory. The tests change a source and then call the
 * functions, so what a check expects depends on which function has read since the change. gf_ini
 * fills the globals, and gf_zgs refreshes its global when it is called.
 */
#include "common/enterprise.h"
#include "common/globals.h"
#include "tests/support/office.h"

#include <QDir>
#include <QFile>
#include <QTemporaryDir>

using Letterhead = Office;

// The phone decides whether there is a line: without it a fax alone gives an empty text, while a
// missing fax leaves the phone and two spaces.
TEST_F(Letterhead, LinesLeaveOutWhatIsMissing) {
    const struct {
        Any phone, fax;
        const char* line;
    } cases[] = {
        {"123", "456", "电    话：123  传真：456"},
        {"123", Null, "电    话：123  "},
        {"123", "", "电    话：123  "},
        {Null, "456", ""},
        {"", "456", ""},
    };
    for (const auto& [phone, fax, line] : cases) {
        execute("update fb_khzl set lxdh = ?, cz = ?", {phone, fax});
        EXPECT_EQ(gf_dh().text(), line);
    }
    EXPECT_EQ(gf_dz().text(), "");
    execute("update fb_khzl set dz = '车陂路 88 号'");
    EXPECT_EQ(gf_dz().text(), "地    址：车陂路 88 号");
}

TEST_F(Letterhead, TitlesComeFromTheRecordInUse) {
    // Without a where clause this retires every row there is, so the row inserted next is the only
    // one with tybz '0'.
    execute("update fb_khzl set zgs = '旧集团', gs = '旧公司', tybz = '1'");
    execute("insert into fb_khzl (zgs, gs, tybz) values ('集团', '公司', '0')");
    gf_ini();
    EXPECT_EQ(gs_zgs.text(), "集团");
    execute("update fb_khzl set zgs = '新集团', gs = '新公司' where tybz = '0'");
    EXPECT_EQ(gf_zgs().text(), "新集团");
    EXPECT_EQ(gs_zgs.text(), "新集团");
    EXPECT_EQ(gf_gs().text(), "新公司");
    EXPECT_EQ(is_报表标题.text(), "新公司");
    // Unlike gs_zgs, this global still holds what gf_ini read before the update.
    EXPECT_EQ(gs_gs.text(), "公司");

    execute("delete from fb_khzl where tybz = '0'");
    EXPECT_EQ(gf_zgs().text(), "新集团") << "what was known stays";
}

TEST_F(Letterhead, SettingsComeFromTheIniFile) {
    const QString before = QDir::currentPath();
    const QTemporaryDir folder;
    // app.ini is looked up relative to the current directory, which belongs to the whole process
    // and is therefore set back at the end.
    QDir::setCurrent(folder.path());
    gf_ini();
    EXPECT_EQ(gf_sh().text(), "粤");
    EXPECT_EQ(gs_my.text(), "");

    QFile file("app.ini");
    ASSERT_TRUE(file.open(QIODevice::WriteOnly));
    file.write("[enterprise]\r\nname=\xD4\xB6\xD0\xD0\r\ncritically=\xBE\xA9\r\n"); // GBK
    file.close();
    gf_ini();
    EXPECT_EQ(gf_sh().text(), "京");
    EXPECT_EQ(gs_my.text(), "远行");
    QDir::setCurrent(before);
}
