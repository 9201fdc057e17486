/*
 * Drives a DataStore the way a user at the screen would and checks when typed text reaches the
 * cell. type only fills the editor; AcceptText, or a call that has to accept first such as SetRow,
 * offers the text to itemchanged and stores it. SetUp gives the tests one row whose name is "old"
 * and lets the callbacks write to events, while answer holds what itemchanged returns.
 */
#include "storetest.h"

class Editing : public StoreTest {
protected:
    void SetUp() override {
        StoreTest::SetUp();
        define("d_edit", R"yaml(
columns:
  name: {heading: 名称, type: text(20)}
  count: {heading: 数量, type: number}
  price: {heading: 单价, type: amount(2), mask: "#,##0.00"}
  day: {heading: 日期, type: datetime}
  off: {heading: 停用, type: text(1), check: 停用}
  pay: {heading: 付款, type: text(1), codes: {"0": 现金, "1": 支票}}
  fixed: {heading: 号码, type: text(20), readonly: true}
  locked: {heading: 备注, type: text(20), protect: "if(count = 5, 1, 0)"}
  need: {type: text(5), required: true}
)yaml");
        open(store, "d_edit");
        store.InsertRow(0);
        store.SetItem(1, "name", "old");
        store.editchanged = [this](long, const DwObject& object, const String& text) {
            events << "typing " + object.name + "=" + text.text();
        };
        // Reads the cell during the event, when it still holds the old value. The result decides:
        // 0 lets the text in, 1 refuses it.
        store.itemchanged = [this](long row, const DwObject& object, const String& text) {
            events << "changed " + object.name + "=" + text.text() + " was " +
                          store.at(row, object.name).toString().text();
            return answer;
        };
        store.itemerror = [this](long, const DwObject& object, const String& text) {
            events << "error " + object.name + "=" + text.text();
        };
    }
    // Empties the list while reading it, so a call tells what has happened since the one before.
    std::string happened() { return std::exchange(events, {}).join(", ").toStdString(); }
    // Null comes back as "-", which keeps it apart from an empty string; the cases with empty text
    // depend on that.
    std::string value(const char* column) {
        const Any value = store.at(1, column);
        return value.isNull() ? "-" : value.toString().text().toStdString();
    }

    DataStore store;
    QStringList events;
    long answer = 0;
};

TEST_F(Editing, TypedTextWaitsToBeAccepted) {
    store.type("new");
    EXPECT_EQ(value("name"), "old");
    EXPECT_EQ(store.GetText().text(), "new");
    EXPECT_EQ(store.AcceptText(), 1);
    EXPECT_EQ(happened(), "typing name=new, changed name=new was old");
    EXPECT_EQ(value("name"), "new");
    EXPECT_EQ(store.AcceptText(), 1);
    store.type("new"); // as stored
    EXPECT_EQ(store.AcceptText(), 1);
    EXPECT_EQ(happened(), "typing name=new");
}

TEST_F(Editing, RefusedTextStaysAndHoldsTheCell) {
    answer = 1;
    // The second row has to exist before the text is refused, as a target for SetRow(2). The
    // current row stays the first.
    store.InsertRow(0);
    store.type("bad");
    EXPECT_EQ(store.AcceptText(), -1);
    // These calls have to get rid of the waiting text before they do their own work, so the
    // refusal stops them with -1.
    EXPECT_EQ(store.SetRow(2), -1);
    EXPECT_EQ(store.SetColumn("count"), -1);
    EXPECT_EQ(store.InsertRow(0), -1);
    EXPECT_EQ(store.Sort(), -1);
    EXPECT_EQ(store.Update(), -1);
    EXPECT_EQ(store.GetText().text(), "bad");
    EXPECT_EQ(value("name"), "old");
    EXPECT_TRUE(errors.isEmpty()); // the script has spoken
    answer = 0;
    EXPECT_EQ(store.SetRow(2), 1);
    EXPECT_EQ(value("name"), "bad");
}

TEST_F(Editing, TextMustFitTheType) {
    struct Case {
        const char* column;
        const char* typed;
        const char* kept; // nullptr: an error
    };
    // The two decimals of price turn 1,234.565 into 1234.57, and a comma that doesn't group
    // thousands is an error. Empty text means null in count and day but an empty string in name.
    const Case cases[] = {
        {"count", "12", "12"},
        {"count", "abc", nullptr},
        {"count", "1.5", nullptr},
        {"count", "11111111111111111111111111111111111111111111111111", nullptr},
        {"count", "", "-"},
        {"price", "1,234.565", "1234.57"},
        {"price", "88,5", nullptr},
        {"price", "-", nullptr},
        {"day", "2017-1-5", "2017-01-05 00:00:00"},
        {"day", "20170105", nullptr},
        {"day", "", "-"},
        {"name", "", ""},
    };
    for (const Case& each : cases) {
        ASSERT_EQ(store.SetColumn(each.column), 1);
        errors.clear();
        store.type(each.typed);
        EXPECT_EQ(store.AcceptText(), each.kept ? 1 : -1) << each.column << each.typed;
        EXPECT_EQ(errors.size(), each.kept ? 0 : 1);
        // After an error, writing the cell's own value back drops the refused text; otherwise the
        // next SetColumn would return -1.
        if (each.kept)
            EXPECT_EQ(value(each.column), each.kept) << each.typed;
        else
            store.SetItem(1, each.column, store.at(1, each.column)); // takes the text back
        EXPECT_FALSE(store.isEditing());
    }
}

TEST_F(Editing, AskedForChangesItChangesNothing) {
    // SetUp has left the row modified, which would count as a change whatever is typed.
    store.SetItemStatus(1, 0, Buffer::Primary, NotModified);
    const std::pair<std::function<void()>, bool> entries[] = {{[&] { store.type("old"); }, false},
                                                              {[&] { store.type("new"); }, true},
                                                              {[&] { store.propose("old"); }, false},
                                                              {[&] { store.propose("new"); }, true},
                                                              {[&] { store.seek("old"); }, true}};
    for (const auto& [enter, isOther] : entries) {
        enter();
        EXPECT_EQ(store.hasChanges(), isOther) << store.GetText().text();
        EXPECT_TRUE(store.isEditing());
    }
    store.undoTyping();
    store.SetColumn("count");
    store.type("abc"); // wrong
    // Asking doesn't try to accept: the unfit text counts as a change, yet no error is reported.
    EXPECT_TRUE(store.hasChanges());
    EXPECT_TRUE(errors.isEmpty());
}

TEST_F(Editing, ScriptsValueWinsOverTheTypedOne) {
    store.type("typed");
    store.SetItem(1, "name", "set");
    EXPECT_EQ(store.GetText().text(), "set");
    EXPECT_EQ(store.AcceptText(), 1);
    EXPECT_EQ(value("name"), "set");

    // The script writes to the cell while its text is being accepted, and the typed text must not
    // overwrite that afterwards.
    store.itemchanged = [this] { store.SetItem(1, "name", "from script"); };
    store.type("typed");
    EXPECT_EQ(store.AcceptText(), 1);
    EXPECT_EQ(value("name"), "from script");

    store.type("typed");
    store.SetItem(1, "count", 3); // another cell
    EXPECT_EQ(store.GetText().text(), "typed");
}

TEST_F(Editing, TextIsDroppedWithItsRow) {
    for (const bool insertsAgain : {false, true}) {
        // Removes the row whose text is being accepted. In the second round a new row takes its
        // place at once, and "lost" must not land there: its name stays null.
        store.itemchanged = [&] {
            store.Reset();
            if (insertsAgain)
                store.InsertRow(0);
        };
        store.type("lost");
        EXPECT_EQ(store.AcceptText(), 1);
        EXPECT_FALSE(store.isEditing());
        EXPECT_EQ(store.RowCount(), insertsAgain ? 1 : 0);
        if (insertsAgain)
            EXPECT_EQ(value("name"), "-");
        else
            store.InsertRow(0);
    }
}

TEST_F(Editing, ChoicesAreAcceptedAtOnce) {
    store.SetColumn("off");
    store.choose("1");
    EXPECT_EQ(happened(), "typing off=1, changed off=1 was ");
    EXPECT_EQ(value("off"), "1");
    store.SetColumn("pay");
    store.choose("1");
    EXPECT_EQ(value("pay"), "1");
    // The cell keeps the code 1 while the editor shows its label; a typed label is turned back
    // into its code.
    EXPECT_EQ(store.GetText().text(), "支票");
    store.type("现金"); // typed as it is shown
    EXPECT_EQ(store.AcceptText(), 1);
    EXPECT_EQ(value("pay"), "0");
}

TEST_F(Editing, ThreeSwitchesProtect) {
    const auto enterable = [&](const char* column) { return store.isEnterable(1, store.definition()->column(column)); };
    EXPECT_TRUE(enterable("name") && enterable("locked"));
    EXPECT_FALSE(enterable("fixed") || enterable("need"));
    EXPECT_EQ(store.SetColumn("fixed"), -1);
    EXPECT_EQ(store.SetColumn("need"), -1);
    // The protect expression of locked asks for count = 5, so this lock follows the data of the
    // row.
    store.SetItem(1, "count", 5);
    EXPECT_FALSE(enterable("locked"));
    store.setEditProtected(true);
    EXPECT_FALSE(enterable("name"));
    EXPECT_EQ(store.SetItem(1, "name", "by script"), 1);
    store.setEditProtected(false);
    EXPECT_TRUE(enterable("name"));
    EXPECT_FALSE(enterable("fixed"));
    store.changeLayout().readOnly = true;
    EXPECT_FALSE(enterable("name"));
}

TEST_F(Editing, RequiredColumnsAreFound) {
    store.InsertRow(0);
    store.SetItem(1, "need", "x");
    long row = 1;
    int column = 1;
    QString name;
    EXPECT_EQ(store.FindRequired(Buffer::Primary, row, column, name, false), 1);
    EXPECT_EQ(row, 2);
    EXPECT_EQ(name, "need");
    store.SetItem(2, "need", "x");
    // The search goes on from the row and column where it stopped. It returns 1 here too; that
    // nothing was found shows in row, which becomes 0.
    EXPECT_EQ(store.FindRequired(Buffer::Primary, row, column, name, false), 1);
    EXPECT_EQ(row, 0);
}

TEST_F(Editing, FaultOfAScriptLosesNothing) {
    store.itemchanged = [] { throw Fault("script"); };
    store.type("typed");
    // The Fault passes through AcceptText and leaves the text waiting, so a later attempt can
    // still store it.
    EXPECT_THROW(store.AcceptText(), Fault);
    EXPECT_EQ(store.GetText().text(), "typed");
    store.itemchanged = [] {};
    EXPECT_EQ(store.AcceptText(), 1);
    EXPECT_EQ(value("name"), "typed");
}
