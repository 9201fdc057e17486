/*
 * Tries each DataWindow object the program knows against the database, so that a wrong column,
 * table or reference shows up as a test failure. tryOut retrieves with made-up arguments and,
 * where the object can update, inserts, changes and deletes one row. The last test follows the
 * names of lists and reports from one definition to another.
 */
#include "runtime/datawindow/datastore.h"
#include "tests/support/office.h"

#include <gtest/gtest-spi.h>

// Every DataWindow object of every library against an empty database: a misspelt column can't reach a user.
class EveryDefinition : public Office {
protected:
    // Makes a value that fits the column or argument type. For dates the number is the day in
    // January, so it must be from 1 to 31; types not named here get the plain number.
    static Any sample(Any::Type type, int number = 1) {
        switch (type) {
        case Any::DateType:
            return QDate(2017, 1, number);
        case Any::DateTimeType:
            return QDateTime(QDate(2017, 1, number), QTime(8, 30));
        case Any::StringType:
            return QString::number(number);
        default:
            return number;
        }
    }

    void tryOut(DataStore& store) {
        const Definition& definition = *store.definition();
        std::vector<Any> arguments;
        for (const Definition::Argument& argument : definition.arguments)
            arguments.push_back(sample(argument.type));
        // An object without a select has nothing to retrieve. Otherwise zero rows are fine and a
        // negative result is an error.
        if (!definition.select.isEmpty()) {
            EXPECT_GE(store.retrieve(arguments), 0) << sqlca.SQLErrText.toStdString();
        }
        const bool isStatusOnly = definition.name == "d_jh_jhdd_main_grid"; // of rows that others write
        if (definition.updateTable.isEmpty() || isStatusOnly)
            return;

        const long row = store.InsertRow(0);
        // The first round sends an insert. The second sets different values in the same row, now
        // stored, and so sends an update.
        for (int number : {1, 2}) { // inserted, then changed
            for (const Definition::Column& column : definition.columns) {
                if (column.written)
                    store.SetItem(row, column.name, sample(column.valueType(), number));
            }
            EXPECT_EQ(store.Update(), 1) << sqlca.SQLErrText.toStdString();
        }
        store.DeleteRow(row);
        EXPECT_EQ(store.Update(), 1) << sqlca.SQLErrText.toStdString();
        // Undoes the changes, because the next object uses the same connection and must not meet
        // this one's rows.
        sqlca.Rollback();
    }
};

TEST_F(EveryDefinition, LoadsReadsAndWrites) {
    for (const QString& name : Definition::all()) {
        SCOPED_TRACE(name.toStdString());
        try {
            DataStore store;
            store.setDataObject(name);
            // Ends the whole test on failure, since tryOut dereferences the definition.
            ASSERT_TRUE(store.definition());
            store.SetTransObject(sqlca);
            tryOut(store);
        } catch (const Fault& fault) {
            ADD_FAILURE() << fault.what();
        }
    }
}

TEST(DataObjects, ThatDoNotExistAreAFailureInEveryWindow) {
    // This test has no fixture, so it starts and finishes the desk itself.
    Desk::start();
    // Passes only if the statement records exactly one non-fatal failure containing this text.
    EXPECT_NONFATAL_FAILURE(DataStore("d_nowhere"), "there is no DataWindow object “d_nowhere”");
    Desk::finish();
}

TEST_F(EveryDefinition, NamesListsAndReportsThatShowSomething) {
    for (const QString& name : Definition::all()) {
        for (const LayoutObject& object : Definition::find(name)->layout.objects) {
            for (const QString& other : {object.edit.list, object.report})
                EXPECT_TRUE(other.isEmpty() || Definition::find(other))
                    << name.toStdString() << ": there is no object " << other.toStdString();
            const auto list = Definition::find(object.edit.list);
            // A null list passes here: either none is named, or the loop above has already
            // reported it. A list that exists needs at least one visible object.
            EXPECT_TRUE(!list || std::ranges::any_of(list->layout.objects, &LayoutObject::isShown))
                << name.toStdString() << ": the list " << object.edit.list.toStdString() << " is blank";
        }
    }
}
