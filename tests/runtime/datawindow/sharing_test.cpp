/*
 * Exercises DataStores that share one set of rows. The fixture fills a table, opens two stores
 * over it under differing column names, retrieves into list and then shares its rows with form.
 * What one store edits, filters, sorts or retrieves is then looked for in the other, while the
 * current row belongs to the store itself. The row focus handlers write into one common log, which
 * happened() hands over and empties.
 */
#include "storetest.h"

class Sharing : public StoreTest {
protected:
    void SetUp() override {
        StoreTest::SetUp();
        // Here id goes by number and name by title, so the stores can match these columns just by
        // their source.
        define("d_form", R"(
kind: form
table: item
columns:
  number: {from: id}
  title: {heading: 名称, from: name}
  code: 编码
  price: 单价
  count: 数量
  day: 日期
  zt:
)");
        ASSERT_TRUE(db.Execute("delete from item"));
        for (const char* name : {"a", "b", "c"})
            ASSERT_TRUE(db.Execute("insert into item (name) values (?)", {name}));
        ASSERT_TRUE(db.Commit());
        open(list, "d_item");
        open(*form, "d_form");
        ASSERT_EQ(list.Retrieve(), 3);
        ASSERT_EQ(list.ShareData(*form), 1);
        // Set after Retrieve and ShareData, so the log holds nothing from the set-up.
        list.rowfocuschanged = [this](long row) { events << QString("list %1").arg(row); };
        form->rowfocuschanged = [this](long row) { events << QString("form %1").arg(row); };
    }
    std::string happened() { return std::exchange(events, {}).join(", ").toStdString(); }

    DataStore list;
    std::unique_ptr<DataStore> form = std::make_unique<DataStore>();
    QStringList events;
};

TEST_F(Sharing, RowsAreCommonTheCurrentRowIsNot) {
    form->SetRow(3);
    EXPECT_EQ(list.GetRow(), 1);
    EXPECT_EQ(happened(), "form 3");
    form->SetItem(3, "title", "x");
    EXPECT_EQ(list.GetItemString(3, "name").text(), "x");
    EXPECT_EQ(list.GetItemStatus(3, 0), DataModified);

    list.DeleteRow(1);
    EXPECT_EQ(form->GetRow(), 2); // the same record
    EXPECT_EQ(happened(), "list 1");
    // After the deletion b and x are left; hiding x leaves one row.
    list.SetFilter("name <> 'x'");
    list.Filter();
    EXPECT_EQ(form->RowCount(), 1);
    EXPECT_EQ(happened(), "form 1");
    // Neither the deletion nor x was saved, so the SELECT finds a, b and c again.
    EXPECT_EQ(form->Retrieve(), 3); // by its own SELECT, into the common rows
    EXPECT_EQ(list.RowCount(), 3);
    EXPECT_EQ(happened(), "form 1, list 1");
}

TEST_F(Sharing, TextTypedElsewhereGivesWayToASetValue) {
    form->SetColumn("title");
    form->type("typed");
    // This is another column than the one being typed in, so the text stays. The name set below is
    // the source of title, which ends the edit.
    list.SetItem(1, "count", 4);
    EXPECT_TRUE(form->isEditing());
    list.SetItem(1, "name", "set");
    EXPECT_FALSE(form->isEditing());
}

TEST_F(Sharing, TextTypedElsewhereIsAcceptedBeforeItsRowIsHiddenOrSaved) {
    form->SetRow(2);
    form->SetColumn("title");
    QStringList heard;
    form->itemchanged = [&](long row, const DwObject&, const String& text) {
        heard << QString::number(row) + text.text();
        // True refuses the text, and a refused text makes Update and Filter give -1.
        return text.text() == "bad";
    };
    form->type("x");
    list.SetFilter("name = 'a'");
    EXPECT_EQ(list.Filter(), 1);
    EXPECT_EQ(heard.join(' '), "2x");
    list.SetFilter("");
    list.Filter();
    EXPECT_EQ(column(list, "name"), "a x c");

    form->type("y");
    EXPECT_EQ(list.Update(), 1);
    EXPECT_EQ(stored("select count(*) from item where name = 'y'"), "1");
    form->type("bad");
    EXPECT_EQ(list.Update(), -1);
    EXPECT_EQ(list.Filter(), -1);
}

TEST_F(Sharing, OrderHoldsForStoresWithOtherNames) {
    EXPECT_EQ(form->SetSort("title D"), 1);
    EXPECT_EQ(list.Describe("datawindow.table.sort").text(), "name D");
    list.Sort();
    EXPECT_EQ(column(list, "name"), "c b a");
    EXPECT_EQ(list.Retrieve(), 3);
    EXPECT_EQ(column(list, "name"), "c b a");
}

TEST_F(Sharing, EndsWithOneOfThem) {
    EXPECT_EQ(list.ShareData(*form), 1); // again
    auto second = std::make_unique<DataStore>("d_item");
    ASSERT_EQ(form->ShareData(*second), 1);
    // A filter set at the far end of the chain reaches list and outlasts the store that set it.
    second->SetFilter("name = 'b'");
    second->Filter();
    second.reset();
    EXPECT_EQ(list.RowCount(), 1);
    list.setDataObject("d_item");
    EXPECT_EQ(form->RowCount(), 0);
    EXPECT_EQ(form->InsertRow(0), 1);
    EXPECT_EQ(list.RowCount(), 0);
}

TEST_F(Sharing, OtherLayoutsAreRefused) {
    define("d_short", "table: item\ncolumns: {id: , name: 名称}\n");
    DataStore other;
    open(other, "d_short");
    // This row shows that a refusal leaves the data of the other store alone.
    other.InsertRow(0);
    EXPECT_EQ(list.ShareData(other), -1);
    EXPECT_EQ(other.RowCount(), 1);
}

TEST_F(Sharing, AnEventMayEndTheShareOfOneThatWaits) {
    // Replaces the logging handler, so an empty log means that the handler of form did not run
    // either.
    list.rowfocuschanged = [this] { form.reset(); };
    list.Retrieve();
    EXPECT_EQ(happened(), "");
    EXPECT_EQ(list.RowCount(), 3);
}
