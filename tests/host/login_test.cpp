/*
 * Drives the account dialogs and the Staff and Password functions against a database where wangf
 * starts without a password. Dialog tests mostly go through fill, which types and presses Enter as
 * a user would, returns the window's answer and leaves objections, selection lengths and the
 * waiting state in static members. The two lists grow across calls, so a test that compares them
 * clears them first.
 */
#include "common/globals.h"
#include "host/login/password.h"
#include "host/login/staff.h"
#include "host/login/w_account.h"
#include "tests/support/office.h"

class Login : public Office {
protected:
    void SetUp() override {
        Office::SetUp();
        // No password is given, so nobodyHasPassword() holds until a test sets one. The operid 07
        // makes the next user 08.
        execute("insert into qx_user (user_code, operid, fopername, organ, pjjj_right) "
                "values ('wangf', '07', '王芳', '总店', 1)");
    }
    // Opens one of the dialogs, fills its fields and presses Enter once for each list of texts.
    static String fill(const char* window, const QList<QStringList>& tries, const String& parameter = "") {
        // The steps must be registered before OpenWithParm, because they run inside the window
        // that it opens.
        Desk::inNextWindow([&](Window& opened) {
            auto& dialog = static_cast<w_account&>(opened);
            for (const QStringList& texts : tries) {
                for (int i = 0; i < texts.size(); ++i) {
                    dialog.fields[size_t(i)]->SetFocus();
                    // A refused dialog keeps its texts, and the first user's window proposes a
                    // login name; without clearing, typing could add to them.
                    dialog.fields[size_t(i)]->Text("");
                    Desk::type(*dialog.fields[size_t(i)], texts[i]);
                }
                Desk::press(dialog, Qt::Key_Return);
                objections += dialog.st_objection.text();
                const auto* const field = dynamic_cast<SingleLineEdit*>(dialog.focusWidget());
                // An accepted try closes the dialog and adds no length here, though its empty
                // objection is still recorded above.
                if (!dialog.isClosed() && field)
                    refused += field->selectedText().size();
                isWaiting = !dialog.cb_ok.isEnabled();
            }
            // isWaiting was read before timer() runs, so a test can still check it after fill
            // returns.
            if (isWaiting)
                dialog.timer(); // the wait is over
        });
        OpenWithParm(window, parameter);
        return Message.StringParm;
    }

    static inline QStringList objections;
    static inline QList<qsizetype> refused; // characters that the next key replaces
    static inline bool isWaiting = false;
};

TEST_F(Login, FirstUserMayDoEverythingAndIsTheOnlyFirst) {
    objections.clear();
    refused.clear();
    ASSERT_TRUE(Staff::nobodyHasPassword());
    EXPECT_EQ(fill("w_first_user", {{"李明", "admin", "geheim1", "geheim1"},
                                    {"李明", "li ming", "geheim1", "geheim1"},
                                    {"李明", "liming", "short", "short"},
                                    {"李明", "liming", "geheim1", "geheim2"},
                                    {"李明", "liming", "geheim1", "geheim1"}})
                  .text(),
              "liming");
    EXPECT_EQ(objections.count(""), 1);
    // The refused text stays selected: admin has 5 characters, li ming 7, short 5 and the
    // mismatched password 7. The accepted fifth try adds nothing.
    EXPECT_EQ(refused, QList<qsizetype>({5, 7, 5, 7})) << "the login names, then the passwords";
    EXPECT_FALSE(Staff::nobodyHasPassword());
    EXPECT_FALSE(value("select password from qx_user where user_code = 'liming'").toString().text().contains("geheim"));
    EXPECT_NE(Staff::addFirst("张三", "zhangs", "geheim1"), "");
    EXPECT_EQ(count("qx_user"), 2);

    Staff::begin("liming");
    EXPECT_EQ(gs_opername.text(), "李明");
    EXPECT_EQ(gs_operid.text(), "08");
    EXPECT_TRUE(pjjj_right);
}

TEST_F(Login, FirstUserIsProposedALoginNameThatHeCanUse) {
    Desk::inNextWindow([](Window& opened) {
        auto& dialog = static_cast<w_account&>(opened);
        Desk::type(*dialog.fields[0], "安志明");
        Desk::press(dialog, Qt::Key_Tab);
        EXPECT_EQ(dialog.fields[1]->Text().text(), "zm") << "not azm: users with an A see only some receipts";
    });
    Open("w_first_user");
}

TEST_F(Login, WrongPasswordsWaitAndTheRightOneComesIn) {
    Staff::setPassword("wangf", "geheim1");
    EXPECT_EQ(fill("w_login", {{"wangf", "Geheim1"}}).text(), "");
    EXPECT_TRUE(isWaiting);
    EXPECT_EQ(fill("w_login", {{"王芳", "geheim1"}}).text(), "wangf");
    // No timer() runs between the two tries, so the right password must count even when entered
    // during the wait that the wrong one began.
    EXPECT_EQ(fill("w_login", {{"wangf", "Geheim1"}, {"wangf", "geheim1"}}).text(), "wangf") << "after the wait";
    Staff::begin("wangf");
    EXPECT_EQ(g_ry_code.text() + gs_operid.text() + gs_organ.text(), "wangf07总店");
}

TEST_F(Login, NobodyComesInWithoutAPasswordOrWhenDisabled) {
    EXPECT_TRUE(Staff::admit("wangf", "").objection.contains("还没有密码"));
    EXPECT_NE(Staff::admit("nobody", "").objection, "");
    // Pasted into SQL text, the quote would end the name and make the condition true for every
    // row.
    EXPECT_NE(Staff::admit("' or 1=1 --", "").objection, "");
    Staff::setPassword("wangf", "geheim1");
    execute("update qx_user set tybz = 1");
    EXPECT_TRUE(Staff::admit("wangf", "geheim1").objection.contains("停用"));
    EXPECT_FALSE(Staff::admit("wangf", "wrong").objection.contains("停用")); // only he himself learns it
}

TEST_F(Login, OneChangesOnesPasswordKnowingTheOld) {
    Staff::setPassword("wangf", "geheim1");
    Staff::begin("wangf");
    objections.clear();
    // The window is given no user, so begin() must come first to settle whose password changes.
    fill("w_own_password", {{"guess", "geheim2", "geheim2"}, {"geheim1", "geheim2", "geheim2"}});
    EXPECT_EQ(objections, QStringList({"现在的密码不对。", ""}));
    EXPECT_EQ(Staff::admit("wangf", "geheim2").objection, "");
    EXPECT_NE(Staff::admit("wangf", "geheim1").objection, "");
}

TEST_F(Login, EqualPasswordsHaveDifferentHashes) {
    const QString hash = Password::hash("geheim1");
    EXPECT_NE(hash, Password::hash("geheim1"));
    EXPECT_TRUE(Password::matches("geheim1", hash));
    EXPECT_FALSE(Password::matches("", ""));
    EXPECT_FALSE(Password::matches("geheim1", "damaged"));
    // What any program makes by the standard stays valid.
    EXPECT_TRUE(Password::matches("密码geheim",
                                  "300000$c2l4dGVlbiBieXRlcyBvaw==$Quf6KUj4ZqlXE4FhD3BSu6DzZw+lTyMQujgYwKzEhVw="));
}
