/*
 * Plays a clerk's work in the code lists and checks the messages, the grid and the stored rows. A
 * test usually puts rows into the database, lets use() open a window and run its steps, and counts
 * the rows once the window is closed. What another user does meanwhile is an execute() inside the
 * steps, after the list has been read. Answers and arguments are queued in Desk before the action
 * that asks for them. Hooks such as mayRaise and starting outlast a window, so the test that sets
 * one puts it back.
 */
#include "runtime/look/look.h"
#include "tests/catalog/codes/codelists.h"

namespace {
const QString databaseError = "该行已被其他用户修改或删除，请核对最新内容后再保存。";

// Reads the drop-down's data afresh on each call, so an entry counts only once it has been saved.
// An empty result is allowed, a negative one means that reading failed.
bool isOffered(const char* dropDown, const char* column, const QString& name) {
    DataStore offered(dropDown);
    offered.SetTransObject(sqlca);
    EXPECT_GE(offered.Retrieve(), 0);
    return offered.Find(String(column) + " = '" + name + "'", 1, offered.RowCount()) > 0;
}
} // namespace

// Ticking tybj takes the method out of the documents' drop-down, but the list itself must go on
// showing it, or nobody could take the tick back.
TEST_F(CodeLists, DocumentsOfferPaymentMethodsInUse) {
    use("w_basic_fukuanfangshi_info_list", [&] {
        const long row = add("namez", "微信");
        save();
        EXPECT_TRUE(isOffered("dw_basic_fukuanfangshi", "namez", "微信"));
        Desk::clickCell(list->dw_main, row, "tybj");
        save();
        EXPECT_FALSE(isOffered("dw_basic_fukuanfangshi", "namez", "微信"));
        EXPECT_GT(find("namez", "微信"), 0);
    });
}

TEST_F(CodeLists, EntriesAreTypedOneAfterTheOther) {
    use("w_basic_fukuanfangshi_info_list", [&] {
        Desk::clickCell(list->dw_main, 1, "tybj"); // the cursor is in the last column
        for (const char* name : {"微信", "支付宝"}) {
            press("增加");
            Desk::type(list->dw_main, name);
        }
        Desk::press(*list, Qt::Key_Tab); // past the box, where a name would be lost, to a new row
        Desk::type(*list, "云闪付");
        // Return begins another row, which is still empty when the list is saved. The save must
        // leave it and the cursor in place, because the last name is typed without a new click on
        // 增加.
        Desk::press(*list, Qt::Key_Return);
        save();
        Desk::type(*list, "银联"); // no other makes way for it
        save();
    });
    // tybj = 0 is part of the condition because the cursor stood in that column at first: a name
    // typed there would have gone astray.
    EXPECT_EQ(count("BA_qxqp_pay_type_info where namez in ('微信', '支付宝', '云闪付', '银联') and tybj = 0"), 4);
    // Each Tab moves on by one column, and the one after the last column begins a row. Four texts
    // thus fill two rows of two columns, six texts two rows of three, and an empty row is left
    // over to be deleted.
    const auto type = [&](std::initializer_list<const char*> texts) { // by Tab alone
        press("增加");
        for (const char* const text : texts) {
            Desk::type(*list, text);
            Desk::press(*list, Qt::Key_Tab);
        }
        press("删除"); // the row that is begun by now
        save();
    };
    use("w_basic_cangku_info_list_wh", [&] { type({"01", "主仓库", "02", "前台"}); });
    EXPECT_EQ(count("BA_qxqp_cangku_info where mc in ('主仓库', '前台')"), 2);
    use("w_basic_customer_type_info", [&] { type({"01", "车队", "月结", "02", "散客", "现结"}); });
    EXPECT_EQ(count("BA_customar_type_info where 备注 in ('月结', '现结')"), 2);
}

// A name is compared with the rows in the window and with those stored meanwhile, but only among
// entries of this list: the row stored with tybz 2 is none of them, so its name may be given
// again.
TEST_F(CodeLists, NoTwoReceiversHaveOneName) {
    execute("insert into BA_qxqp_receive_psn_info (jcr, tybz) values ('李四', 0)");
    execute("insert into BA_qxqp_receive_psn_info (jcr, tybz) values ('路过', 2)"); // a customer source
    use("w_basic_jiecheren_info_list", [&] {
        add("jcr", "张三");
        // The first name repeats one that is only typed, the second one that is stored. Neither
        // save may write a part of the entries, so the table keeps its two rows.
        for (const char* name : {"张三", "李四"}) {
            const long row = add("jcr", name);
            Desk::clickCell(list->dw_main, 1, "jcr");
            EXPECT_EQ(save(), QStringList{"有重复数据."});
            EXPECT_EQ(list->dw_main.GetRow(), row) << "what was typed is there, to be corrected";
            EXPECT_EQ(count("BA_qxqp_receive_psn_info"), 2);
            press("删除");
        }
        undo();
        // Deleted and given again in one save.
        Desk::clickCell(list->dw_main, 1, "jcr");
        press("删除");
        add("jcr", "李四");
        add("jcr", "路过");
        press("增加"); // never filled: equal to no other
        press("增加");
        Desk::clickCell(list->dw_main, 1, "jcr");
        EXPECT_EQ(save(), QStringList{"数据保存成功！"});
        // The two empty rows are gone after the save; only the two names remain.
        EXPECT_EQ(list->dw_main.RowCount(), 2);

        execute("insert into BA_qxqp_receive_psn_info (jcr, tybz) values ('王五', 0)"); // by a colleague
        const long row = add("jcr", "王五");
        EXPECT_EQ(save(), QStringList{"有重复数据."});
        EXPECT_EQ(list->dw_main.RowCount(), 4) << "his stands there, too";
        EXPECT_EQ(count("BA_qxqp_receive_psn_info where jcr = '王五'"), 1);
        // Four rows are there now: two saved before, the colleague's and the typed one. row is 3,
        // so this renames the last one and ends the repetition.
        enter(row + 1, "jcr", "王五二");
        EXPECT_EQ(save(), QStringList{"数据保存成功！"});
    });
}

// Typed as 3, 1, 2, the names must read 1, 2, 3 after the save. The row with 2 moves from third to
// second place, and the cursor has to go with it instead of staying at its old position.
TEST_F(CodeLists, ListsWithoutRepetitionsAreInOrderOnceTheyAreSaved) {
    const struct {
        const char *window, *column;
    } lists[] = {{"w_basic_car_repair_gongzhong_list_wh", "mc"},
                 {"w_basic_car_repair_leibei_list", "mc"},
                 {"w_basic_car_otherfree_info_list", "fymc"},
                 {"w_basic_car_repair_banzhu_info_list", "mc"},
                 {"w_basic_lingliaoyuan_info_list", "mc"},
                 {"w_basic_jiecheren_info_list", "jcr"},
                 {"w_basic_car_repair_baoxian_list_ddw", "mc"},
                 {"w_basic_car_repair_suopei_list_ddw", "mc"},
                 {"w_basic_frzyy_info_list", "frzyy"}};
    for (const auto& [window, column] : lists) {
        SCOPED_TRACE(window);
        use(window, [&] {
            for (const char* const name : {"3", "1", "2"})
                add(column, name);
            Desk::clickCell(list->dw_main, find(column, "2"), column);
            EXPECT_EQ(save(), QStringList{"数据保存成功！"});
            QString names;
            for (long row = 1; row <= 3; ++row)
                names += list->dw_main.GetItemString(row, column).text();
            EXPECT_EQ(names, "123");
            EXPECT_EQ(list->dw_main.GetRow(), 2) << "where it was typed";
        });
    }
}

TEST_F(CodeLists, NothingChangedMeansNothingSaid) {
    use("w_basic_fukuanfangshi_info_list", [&] {
        // Called directly, with no answer queued, since no box may appear here.
        list->ue_save();
        press("增加"); // empty, it isn't stored
        EXPECT_EQ(save(0), QStringList{});
        Desk::clickCell(list->dw_main, 1, "namez");
        // The text hasn't been accepted by the grid yet. The save must accept it first, or it
        // would find nothing changed.
        Desk::type(list->dw_main, "付"); // still in the cell
        EXPECT_EQ(save(), QStringList{"数据保存成功！"});
    });
}

TEST_F(CodeLists, AFailureLeavesTheEntriesToBeSavedAgain) {
    const char* const name = "w_basic_fukuanfangshi_info_list";
    // The first function prepares a pass, the second is the action under test, the third tells
    // whether both entries are stored. The preparation has to work repeatedly, so it closes a
    // window left open by an earlier pass and opens the list anew.
    Desk::sweepFailures(
        [&] {
            if (Window* const before = openWindow(name))
                Close(*before);
            open();
            Open(name);
            Desk::settle();
            // Set by hand because use() isn't involved here; the old pointer belongs to the closed
            // window.
            list = static_cast<w_code_list*>(openWindow(name));
            add("namez", "微信");
            add("namez", "支付宝");
        },
        [&] { save(); }, [] { return count("BA_qxqp_pay_type_info where namez in ('微信', '支付宝')") == 2; });
}

// The second of two clerks is told, and what the first one stored stays. Both can be saved when they differ.
TEST_F(CodeLists, ASecondSaveOverwritesNothing) {
    execute("insert into fb_cz (mc, qc, tybz) values ('张伟', 100, 0)");
    execute("insert into BA_qxqp_cangku_info (mc, 仓库号) values ('主仓', '1')");
    execute("insert into BA_qxqp_otherfree_shezhi_info (fymc, fy, tybz) values ('拖车', 100, 0)");
    execute("insert into BA_qxqp_zffs_info (zffs, tybz) values ('转账', 0)");
    // elsewhere is the first clerk's change, made while the list is open, and stays is the
    // condition that one row must meet at the end. isSame marks the cases where both change the
    // same column. The last case inserts no row of its own and relies on a single one being in
    // BA_qxqp_pay_type_info.
    struct Case {
        const char *window, *column, *elsewhere, *stays;
        bool isSame = false;
    };
    const Case cases[] = {
        {"w_basic_carzhutype_list_wh", "mc", "update fb_cz set qc = 250", "fb_cz where qc = 250 and mc = '我的'"},
        {"w_basic_cangku_info_list_wh", "mc", "update BA_qxqp_cangku_info set mc = '总仓'",
         "BA_qxqp_cangku_info where mc = '总仓'", true},
        {"w_basic_car_otherfree_info_list", "fymc", "update BA_qxqp_otherfree_shezhi_info set fy = 90",
         "BA_qxqp_otherfree_shezhi_info where fy = 90 and fymc = '我的'"},
        {"w_basic_zffs_info_list_wh", "zffs", "update BA_qxqp_zffs_info set tybz = 1",
         "BA_qxqp_zffs_info where zffs = '我的' and tybz = 1"},
        {"w_basic_fukuanfangshi_info_list", "namez", "update BA_qxqp_pay_type_info set namez = '现款'",
         "BA_qxqp_pay_type_info where namez = '现款'", true},
    };
    for (const Case& each : cases) {
        SCOPED_TRACE(each.window);
        use(each.window, [&] {
            execute(each.elsewhere);
            enter(1, each.column, "我的");
            // In the first case qc becomes 250 elsewhere while mc is changed here. The first save
            // fails but keeps the entry, the second one succeeds, and the row ends with both
            // changes.
            const QStringList told = save(each.isSame ? 3 : 2);
            EXPECT_EQ(told.first(), databaseError);
            EXPECT_EQ(told.last(), "数据保存失败！");
            // A failed save must not leave its transaction open, which would hold up other users.
            EXPECT_FALSE(sqlca.inTransaction());
            // With the same column changed by both, the second clerk's entry gives way to the
            // stored value. Nothing is left to save then, so the next save shows no box.
            EXPECT_EQ(find(each.column, "我的") > 0, !each.isSame);
            EXPECT_EQ(save(each.isSame ? 0 : 1), each.isSame ? QStringList() : QStringList{"数据保存成功！"});
        });
        EXPECT_EQ(count(each.stays), 1);
    }
}

// The first box has to give the cause, so it must be neither empty nor the general text of the
// second. The entry is kept, and the next save stores it.
TEST_F(CodeLists, ACommitThatFailsSaysWhy) {
    use("w_basic_customer_info_list_qy", [&] {
        const long row = add("qy_code", "7001");
        enter(row, "qy_name", "番禺");
        Desk::failWrite(2);
        const QStringList told = save(2);
        EXPECT_TRUE(!told[0].isEmpty() && told[0] != told[1]) << told[0].toStdString();
        EXPECT_EQ(told[1], "数据保存失败！");
        EXPECT_EQ(save(), QStringList{"数据保存成功！"});
    });
}

// The box must speak of 区域编码, the heading a clerk sees, and not of qy_code. The undo drops the
// refused row, so that closing has no change to ask about.
TEST_F(CodeLists, ARefusalNamesTheColumnAsTheGridDoes) {
    execute("insert into fb_qy (qy_code, qy_name) values ('7001', '番禺')");
    use("w_basic_customer_info_list_qy", [&] {
        enter(add("qy_code", "7001"), "qy_name", "番禺");
        EXPECT_EQ(save(2), (QStringList{"已有相同的记录：区域编码", "数据保存失败！"}));
        EXPECT_EQ(count("fb_qy where qy_code = '7001'"), 1);
        undo();
    });
}

// Documents would offer an entry without a name, or take one subject for another.
TEST_F(CodeLists, ANewEntryNeedsItsName) {
    // typed is the column that gets a value, needed the one whose absence must be noticed.
    const struct {
        const char *window, *typed, *needed, *table;
    } lists[] = {{"w_basic_cangku_info_list_wh", "仓库号", "mc", "BA_qxqp_cangku_info"},
                 {"w_basic_car_repair_baoxian_list_wh", "bh", "mc", "HY_qxqp_repair_baoxian_info"},
                 {"w_basic_car_repair_baoxian_list_ddw", "bh", "mc", "HY_qxqp_repair_baoxian_info"},
                 {"w_basic_car_repair_suopei_list_wh", "xh", "mc", "HY_qxqp_repair_suopei_info"},
                 {"w_basic_car_repair_suopei_list_ddw", "xh", "mc", "HY_qxqp_repair_suopei_info"},
                 {"w_basic_car_repair_depart_info_wh", "bm_bh", "bm_mc", "BA_qxqp_basic_depart_info"},
                 {"w_basic_xiuligong_info_list", "编号", "修理人", "ba_repair_renyuan_info"},
                 {"w_basic_car_repair_xianzhong_list_wh", "bh", "xz", "HY_qxqp_repair_xianzhong_info"},
                 {"w_basic_customer_type_info", "客户类型编号", "客户类型", "BA_customar_type_info"},
                 {"w_basic_customer_info_list_qy", "qy_code", "qy_name", "fb_qy"},
                 {"w_basic_kjkm_info_list", "km", "code", "hy_qxqp_cw_kjkm"}};
    for (const auto& [window, typed, needed, table] : lists) {
        SCOPED_TRACE(window);
        execute(QString("insert into %1 (%2) values ('7')").arg(table, typed)); // stored before, it stands in no way
        const int before = count(table);
        use(window, [&] {
            // A row nobody typed in is neither complained about nor stored, which is why the table
            // grows by just one row in the end.
            press("增加"); // untouched
            const long row = add(typed, "8");
            EXPECT_TRUE(save().first().contains("还没有填写"));
            // The cursor is put into the missing field, so that the name can be typed at once, as
            // the next step does.
            EXPECT_EQ(list->dw_main.GetRow(), row);
            EXPECT_EQ(list->dw_main.GetColumnName(), needed);
            // Two lists here can share a table, so the name is made from the number of rows. If it
            // is 1 the first time, the entry is 1号; the second list then finds 3 rows and enters
            // 3号, which is no repetition.
            Desk::type(list->dw_main, QString::number(before) + "号");
            EXPECT_EQ(save(), QStringList{"数据保存成功！"});
        });
        EXPECT_EQ(count(table), before + 1);
    }
}

// Rows that already share a number are left alone, and only a number that is entered is checked.
// So 1002 can be saved beside the two 1001, changing it to 1001 is refused, and renaming one of
// the old pair is allowed.
TEST_F(CodeLists, NoTwoSubjectsHaveOneNumber) {
    for (const char* subject : {"现金", "备用金"})
        execute("insert into hy_qxqp_cw_kjkm (code, km) values ('1001', ?)", {subject});
    use("w_basic_kjkm_info_list", [&] {
        const long row = add("code", "1002");
        enter(row, "km", "银行存款");
        EXPECT_EQ(save(), QStringList{"数据保存成功！"});
        enter(find("km", "银行存款"), "code", "1001");
        EXPECT_EQ(save(), QStringList{"有重复数据."});
        undo();
        enter(find("km", "备用金"), "km", "零用金"); // though its number is another's
        EXPECT_EQ(save(), QStringList{"数据保存成功！"});
    });
}

// Where several rows have one name, a new opening amount is accepted only in the first of them.
// The amount of 70 stored in a second row isn't touched here and must not stop the save, nor must
// a further row of that name without an amount.
TEST_F(CodeLists, AnOpeningAmountStandsWhereItCounts) {
    for (const char* name : {"张伟", "张伟", "李娜"})
        execute("insert into fb_cz (mc, qc, tybz) values (?, 0, 0)", {name});
    execute("insert into fb_cz (mc, qc, tybz) values ('王五', 0, 0), ('王五', 70, 0)"); // stays as it was stored
    use("w_basic_carzhutype_list_wh", [&] {
        enter(2, "qc", "100");
        EXPECT_TRUE(save().first().contains("应填在第1行"));
        enter(2, "qc", "0");
        enter(1, "qc", "100");
        enter(add("mc", "张伟"), "pycode", "ZW");
        EXPECT_EQ(save(), QStringList{"数据保存成功！"});
    });
}

// Deleting a row with an opening amount needs a confirmation, and the default button is the one
// that keeps the row. The text names the person, or says 这一行 when the name is null.
TEST_F(CodeLists, ADebtIsNotDeletedUnasked) {
    execute("insert into fb_cz (mc, qc, tybz) values ('张伟', 5000, 0), ('李娜', 0, 0), (null, 70, 0)");
    use("w_basic_carzhutype_list_wh", [&] {
        Desk::answer(2);
        press("删除");
        EXPECT_EQ(Desk::lastBox().text, "张伟 的期初金额是 5,000.00 元，会一起删除。真的要删除吗?");
        EXPECT_EQ(Desk::lastBox().defaultButton, 2);
        EXPECT_EQ(list->dw_main.RowCount(), 3);
        Desk::clickCell(list->dw_main, 3, "qc");
        Desk::answer(1);
        press("删除");
        EXPECT_EQ(Desk::lastBox().text, "这一行的期初金额是 70.00 元，会一起删除。真的要删除吗?");
        // The question goes by what is stored: the amount was set to 0 in the window only, so the
        // deletion still has to be confirmed. The row after it has 0 in the database and goes
        // without a question, so no answer is queued.
        enter(1, "qc", "0"); // isn't stored yet
        Desk::answer(1);
        press("删除");
        press("删除"); // owes nothing
        EXPECT_EQ(save(), QStringList{"数据保存成功！"});
    });
    EXPECT_EQ(count("fb_cz"), 0);
}

TEST_F(CodeLists, AnAreaGoesWithThoseBelowIt) {
    // The code is 7'1, with a quote, so the search for areas below it works only if the value is
    // quoted properly or bound.
    execute("insert into fb_qy (qy_code, qy_name, fatherid) values ('7''1', '广州', '0000'), ('7002', '番禺', '7''1')");
    use("w_basic_customer_info_list_qy", [&] {
        Desk::clickCell(list->dw_main, find("qy_name", "广州"), "qy_name");
        // A reference to the connection's own hook, so assigning to it takes effect at once. The
        // copy in before is called first to keep the usual behaviour, and it is put back as soon
        // as the failing read has been tried.
        auto& starting = sqlca.forReading().starting;
        const auto before = starting;
        starting = [before](const QString& sql, bool writes) {
            before(sql, writes);
            if (sql.contains("fatherid = "))
                throw DatabaseError("connection lost");
        };
        Desk::answer(1);
        press("删除");
        EXPECT_EQ(list->dw_main.DeletedCount(), 0) << "nobody knows what is below it";
        starting = before;
        // The lower area goes first. When the upper one follows, the lower is deleted only in the
        // window and still stored, and the check has to take that into account.
        for (const char* const name : {"番禺", "广州"}) {
            Desk::clickCell(list->dw_main, find("qy_name", name), "qy_name");
            press("删除");
        }
        EXPECT_EQ(save(), QStringList{"数据保存成功！"});
    });
    EXPECT_EQ(count("fb_qy where qy_name in ('广州', '番禺')"), 0);
}

// An area is protected in two places: on deletion, if another lies below it, and on saving, if a
// customer uses it. In the end both rows are still stored.
TEST_F(CodeLists, AnAreaInUseStaysAndKeepsItsCode) {
    execute("insert into fb_qy (qy_code, qy_name, fatherid) values ('7001', '广州', '0000'), ('7002', '番禺', '7001')");
    use("w_basic_customer_info_list_qy", [&] {
        const auto remove = [&](const char* name) {
            Desk::clickCell(list->dw_main, find("qy_name", name), "qy_name");
            press("删除");
        };
        Desk::answer(1);
        remove("广州");
        EXPECT_EQ(Desk::lastBox().text, "该区域下面还有其它区域，不能删除");
        remove("番禺");
        // Stored after the deletion in the window but before the save, so only a check made during
        // the save can notice it.
        execute("insert into BA_qxqp_repair_repaircustomer_info (customer_id, custarea) values ('K1', '7002')");
        EXPECT_TRUE(save().first().startsWith("该区域已经在车辆资料里使用"));
        Desk::clickCell(list->dw_main, find("qy_name", "广州"), "qy_name");
        EXPECT_FALSE(list->dw_main.isEnterable(list->dw_main.GetRow(), 1)) << "the code";
    });
    EXPECT_EQ(count("fb_qy where qy_code in ('7001', '7002')"), 2);
}

// Work orders let everybody choose a company; who may not open its list changes nothing there.
TEST_F(CodeLists, AChooserIsReadOnlyWithoutTheRightToItsList) {
    // Refuses the right to the list that is edited, not to the chooser opened below, whose name
    // ends in ddw.
    ScriptObject::mayRaise = [](const QString& event) { return event != "w_basic_car_repair_baoxian_list_wh"; };
    execute("insert into HY_qxqp_repair_baoxian_info (mc) values ('甲公司')");
    use("w_basic_car_repair_baoxian_list_ddw", [&] {
        EXPECT_TRUE(list->dw_toolbar.button("增加")->isHidden());
        // The second pixel from the left, halfway down the first row, must have the accent colour.
        const int middle = list->dw_main.cellRect(1, "mc").center().y();
        EXPECT_EQ(Desk::picture(list->dw_main).pixelColor(1, middle), Look::accent) << "the current row is marked";
        // Typing has to be without effect, while Return still chooses: the name arrives in
        // StringParm without the x.
        Desk::clickCell(list->dw_main, 1, "mc");
        Desk::type(list->dw_main, "x");
        Desk::press(list->dw_main, Qt::Key_Return);
    });
    EXPECT_EQ(Message.StringParm, "甲公司");
    // The hook is static and would go on refusing the event in later tests.
    ScriptObject::mayRaise = nullptr;
}

// The first answer agrees to save on closing, the second dismisses the box about the repeated
// name. As the save failed, the window must stay open with the entries, and the undo lets use()
// close it afterwards.
TEST_F(CodeLists, ClosingWaitsForASaveThatWorks) {
    use("w_basic_lingliaoyuan_info_list", [&] {
        add("mc", "何国伟");
        add("mc", "何国伟");
        Desk::answer(1); // save
        Desk::answer(1);
        press("关闭");
        EXPECT_EQ(Desk::lastBox().text, "有重复数据.");
        EXPECT_TRUE(list->isOpen());
        undo();
    });
}

// The reserved names are kept out of the list and can't be entered. Blanks around them, the wide
// Chinese one included, must not get them past the check.
TEST_F(CodeLists, ReservedNaturesStayOutOfReach) {
    const int before = count("ba_basic_repair_xinzhi_setting");
    use("w_basic_car_repair_xinzhi_wh", [&] {
        for (const char* reserved : {"保险 ", "三包", " 索赔", "保险　"}) {
            EXPECT_EQ(find("维修性质", QString(reserved).trimmed()), 0);
            const long row = add("维修性质", reserved);
            const QString number = QString::number(row);
            // The messages come one at a time: first the missing number, then, once it is given,
            // the reserved name. A name of blanks only counts as empty.
            EXPECT_EQ(save(), QStringList{"第" + number + "行,'编号' 字段不能为空!"});
            enter(row, "编号", "9");
            EXPECT_EQ(save(), QStringList{"保险，三包，索赔是系统默认预留的，不能再添加"});
            enter(row, "维修性质", "  ");
            EXPECT_EQ(save(), QStringList{"第" + number + "行,'维修性质' 字段不能为空!"});
            undo();
        }
        // The row below the deleted one.
        const long row = add("维修性质", "美容");
        enter(row + 1, "维修性质", "三包");
        Desk::clickCell(list->dw_main, row, "维修性质");
        Desk::answer(1);
        press("删除");
        EXPECT_EQ(Desk::lastBox().text, "三包是系统默认预留的，不能删除");
        undo();
    });
    EXPECT_EQ(count("ba_basic_repair_xinzhi_setting"), before);
}

// The three rows are equal in both columns, so a condition on these values would match all of
// them. Changing the second and deleting the third must each affect one row, which leaves two, one
// of them with the remark.
TEST_F(CodeLists, OneOfTwoEqualPeopleIsChangedOrDeleted) {
    for (int i = 0; i < 3; ++i)
        execute("insert into ba_repair_renyuan_info (编号, 修理人) values ('01', '何国伟')");
    use("w_basic_xiuligong_info_list", [&] {
        enter(2, "备注", "组长");
        save();
    });
    use("w_basic_car_repair_renyuan_info_list", [&] {
        EXPECT_TRUE(list->dw_toolbar.button("增加")->isHidden());
        Desk::clickCell(list->dw_main, 3, "修理人");
        Desk::type(list->dw_main, "x"); // nothing can be typed here
        press("删除");
        save();
    });
    EXPECT_EQ(count("ba_repair_renyuan_info where 修理人 = '何国伟'"), 2);
    EXPECT_EQ(count("ba_repair_renyuan_info where 备注 = '组长'"), 1);
}

// The argument is a pattern for the category: 钣% finds one of the two rows, % both. The name also
// fills pycode with the initials of its syllables.
TEST_F(CodeLists, RepairItemsAreAskedForByCategory) {
    for (const char* category : {"钣金", "机修"})
        execute("insert into BA_qxqp_repair_xiangmu_info (lb, mc, pycode) values (?, '检查', 'JC')", {category});
    Desk::answerArguments({"钣%"});
    use("w_basic_car_repair_xiangmu_list_wh", [&] {
        ASSERT_EQ(list->dw_main.RowCount(), 1);
        Desk::clickCell(list->dw_main, 1, "mc");
        Desk::press(list->dw_main, Qt::Key_A, Qt::ControlModifier);
        Desk::type(list->dw_main, "更换刹车片");
        EXPECT_EQ(list->dw_main.GetItemString(1, "pycode"), "GHSCP"); // before the name is accepted
        // A code typed by hand must remain when other cells are entered. Only a new name replaces
        // it.
        enter(1, "pycode", "SCP");
        enter(1, "gsdj", "12.35");
        EXPECT_EQ(list->dw_main.GetItemString(1, "pycode"), "SCP");
        enter(1, "mc", QString(40, QChar(u'刹')));
        // Forty characters would give forty letters, but the code is cut to thirty.
        EXPECT_EQ(list->dw_main.GetItemString(1, "pycode"), QString(30, 'S'));
        save(); // asks for no other category, nor does closing
        EXPECT_EQ(list->dw_main.RowCount(), 1);
        Desk::answerArguments({"%"});
        press("选择类别");
        EXPECT_EQ(list->dw_main.RowCount(), 2);
        Desk::clickCell(list->dw_main, 2, "bz");
        Desk::type(list->dw_main, "常用");
        // Empty arguments stand for a cancelled question. The cell must stay open with its text,
        // so that typing goes on where it stopped: 常用 and 件 become 常用件.
        Desk::answerArguments({});
        press("选择类别"); // not wanted after all
        Desk::type(*list, "件");
        EXPECT_EQ(list->dw_main.GetRow(), 2);
        EXPECT_EQ(list->dw_main.GetText(), "常用件");
        enter(1, "bz", "预约");
        // Two boxes come up on closing, as there are unsaved changes; the cell still being edited
        // must not get lost.
        Desk::answer(1);
        Desk::answer(1);
        press("关闭");
    });
    // In SQL a null doesn't match like '%', so this row appears as the third only if the query
    // provides for it.
    execute("insert into BA_qxqp_repair_xiangmu_info (mc) values ('洗车')"); // without a category
    Desk::answerArguments({"%"});
    use("w_basic_car_repair_xiangmu_list_wh", [&] { EXPECT_EQ(list->dw_main.RowCount(), 3); });
    EXPECT_EQ(count("BA_qxqp_repair_xiangmu_info where gsdj = ?", {Decimal("12.35")}), 1);
}

// A new row takes over the category that was asked for, but this alone doesn't make it a change to
// be saved.
TEST_F(CodeLists, ANewRepairItemStaysInTheCategoryThatIsShown) {
    execute("insert into BA_qxqp_repair_xiangmudalei_info (bh, mc) values ('00001', '钣金')");
    Desk::answerArguments({"00001"});
    use("w_basic_car_repair_xiangmu_list_wh", [&] {
        press("增加");
        EXPECT_FALSE(list->dw_main.hasChanges()) << "nothing is typed yet";
        Desk::type(*list, "X1");
        EXPECT_EQ(save(), QStringList{"数据保存成功！"});
        EXPECT_EQ(find("xmbh", "X1"), 1);
        press("增加");
        enter(1, "mc", "钣金");
        // The new row is still empty while the change in row 1 is saved. It must survive the save
        // with its category, since X2 is typed into it without another click on 增加.
        Desk::clickCell(list->dw_main, 2, "xmbh");
        save();
        Desk::type(*list, "X2");
        save();
    });
    EXPECT_EQ(row("BA_qxqp_repair_xiangmu_info", "lb xmbh mc", "xmbh = 'X1'"), "00001 X1 钣金");
    EXPECT_EQ(count("BA_qxqp_repair_xiangmu_info where lb = '00001' and xmbh = 'X2'"), 1);
}

// Clearing the cell must give 0 and not leave the 5 behind. The amounts have decimals, so that a
// column cut to whole numbers would show up after the save.
TEST_F(CodeLists, FeesKeepTheirCents) {
    use("w_basic_car_otherfree_info_list", [&] {
        const long row = add("fymc", "洗车");
        enter(row, "fy", "5");
        enter(row, "fy", "");
        EXPECT_EQ(list->dw_main.GetItemDecimal(row, "fy"), 0);
        enter(row, "fy", "12.5");
        enter(row, "cb", "7.25");
        save();
        EXPECT_EQ(list->dw_main.GetItemDecimal(1, "fy"), Decimal("12.5"));
        EXPECT_EQ(list->dw_main.GetItemDecimal(1, "cb"), Decimal("7.25"));
    });
}

TEST_F(CodeLists, NoRepairItemGoesIntoADeletedCategory) {
    execute("insert into BA_qxqp_repair_xiangmudalei_info (bh, mc) values ('00001', '钣金'), ('00002', '喷漆')");
    for (const char* code : {"X1", "X2"})
        execute("insert into BA_qxqp_repair_xiangmu_info (lb, xmbh, mc) values ('00001', ?, ?)", {code, code});
    Desk::answerArguments({"%"});
    use("w_basic_car_repair_xiangmu_list_wh", [&] {
        // Goes through another cell first, then opens the drop-down with Space, moves on by one
        // and accepts with Return.
        const auto chooseNext = [&] {
            Desk::clickCell(list->dw_main, 2, "bz");
            Desk::clickCell(list->dw_main, 2, "lb");
            Desk::press(list->dw_main, Qt::Key_Space);
            Desk::press(list->dw_main, Qt::Key_Down);
            Desk::press(list->dw_main, Qt::Key_Return);
        };
        chooseNext();
        // A colleague deletes the category after it was chosen. The save has to look it up again
        // and refuse, instead of storing an item that belongs nowhere.
        execute("delete from BA_qxqp_repair_xiangmudalei_info where bh = '00002'");
        EXPECT_EQ(save(), QStringList{"所选修理类别已不存在，请重新选择！"});
        // Only 00001 is offered now, so the same keys lead back to it and the item can be saved.
        chooseNext(); // what is left
        enter(2, "bz", "预约");
        EXPECT_EQ(save(), QStringList{"数据保存成功！"});
    });
    EXPECT_EQ(row("BA_qxqp_repair_xiangmu_info", "lb bz", "xmbh = 'X2'"), "00001 预约");
}

// whenEmpty is the text shown on choosing from an empty list, or null where no box appears. In
// either case the window stays open.
TEST_F(CodeLists, ADoubleClickOrEnterChoosesTheCurrentCompany) {
    struct Case {
        const char *window, *table, *whenEmpty;
    };
    for (const Case& each : {Case{"w_basic_car_repair_suopei_list_ddw", "HY_qxqp_repair_suopei_info", nullptr},
                             Case{"w_basic_car_repair_baoxian_list_ddw", "HY_qxqp_repair_baoxian_info", "没有数据"}}) {
        SCOPED_TRACE(each.window);
        const auto enter = [&] { Desk::press(list->dw_main, Qt::Key_Return); };
        const auto byName = [&] { list->dw_main.TriggerEvent("doubleclicked"); };
        use(each.window, [&] {
            for (const std::function<void()>& choose :
                 {std::function<void()>(enter), std::function<void()>([&] { byName(); })}) {
                const auto before = Desk::boxes().size();
                if (each.whenEmpty)
                    Desk::answer(1);
                choose();
                EXPECT_TRUE(list->isOpen());
                EXPECT_EQ(Desk::boxes().size(), before + (each.whenEmpty ? 1 : 0));
                if (each.whenEmpty) {
                    EXPECT_EQ(Desk::lastBox().text, each.whenEmpty);
                }
            }
            if (each.whenEmpty)
                Desk::answer(1);
            // Row 0 with mc_t is the heading; a double click there chooses nothing.
            Desk::doubleClickCell(list->dw_main, 0, "mc_t");
            EXPECT_TRUE(list->isOpen());
        });
        // Closing without a choice must hand back an empty text, not one left from an earlier
        // choice.
        EXPECT_EQ(Message.StringParm, "");

        for (const char* name : {"甲公司", "乙公司"})
            execute(QString("insert into %1 (mc) values (?)").arg(each.table), {name});
        use(each.window, [&] { Desk::doubleClickCell(list->dw_main, 2, "mc"); });
        EXPECT_EQ(Message.StringParm, "乙公司");
        use(each.window, byName);
        EXPECT_EQ(Message.StringParm, "甲公司");
        use(each.window, [&] {
            Desk::doubleClickCell(list->dw_main, 0, "mc_t");
            // One of the lists has the column tybz, the other type instead. A double click there
            // works the tick and must not choose the row.
            const auto* const mark = list->dw_main.layout().find("tybz");
            Desk::doubleClickCell(list->dw_main, 2, mark ? "tybz" : "type"); // only ticks it
            ASSERT_TRUE(list->isOpen());
            Desk::clickCell(list->dw_main, 1, "mc");
            // Answers the question about the unsaved tick with no; the first company is chosen all
            // the same.
            Desk::answer(2); // the tick isn't kept
            enter();
        });
        EXPECT_EQ(Message.StringParm, "甲公司");
        use(each.window, [&] {
            press("增加");
            Desk::clickCell(list->dw_main, 3, "mc");
            Desk::type(list->dw_main, "丙公司"); // still in the cell
            // The double click accepts the typed name, saves it and then chooses it. The two
            // answers are for the boxes on the way and must be queued before, because the click
            // doesn't return until they are dealt with.
            Desk::answer(1);
            Desk::answer(1);
            Desk::doubleClickCell(list->dw_main, 3, "mc");
        });
        EXPECT_EQ(Message.StringParm, "丙公司");
        EXPECT_EQ(count(QString("%1 where mc = '丙公司'").arg(each.table)), 1);
    }
}
