/*
 * Tests how grids chained as master and detail, categories over parts over stock, follow, guard
 * and save one another. link() joins the three in one of the styles Filter, Retrieve or Scroll,
 * and details() gives the parts and the stock shown as one string, with a slash between. A move in
 * a master passes down the chain, while saving starts at the root and covers the grids below it.
 * Loops over styles unlink the grids at the end of each round, so the next round starts from an
 * unlinked chain.
 */
#include "tests/catalog/controls/linkedgrids.h"

using Linkage = u_ncs_dwsrv_linkage;

TEST_F(LinkedGrids, DetailsFollowTheCurrentRow) {
    // Filter and Retrieve must look alike to the user, so both go through the same steps. Part J1
    // has stock in two places and J2 has none, hence the empty right side after one step down.
    for (const int style : {Linkage::Filter, Linkage::Retrieve}) {
        link(style);
        EXPECT_EQ(details(), "J1 J2 / B-07 A-01") << style;
        Desk::press(parts(), Qt::Key_Down);
        EXPECT_EQ(details(), "J1 J2 / ");
        Desk::clickCell(categories(), 2, "spname");
        EXPECT_EQ(details(), "L1 L2 / ");
        Desk::clickCell(parts(), 2, "mc");
        EXPECT_EQ(details(), "L1 L2 / A-14");
        Desk::press(categories(), Qt::Key_Down);
        EXPECT_EQ(details(), "Z1 / "); // an apostrophe in the key
        EXPECT_EQ(sheet->strip.st_rowcount.Text().text(), "3");
        EXPECT_EQ(sheet->strip.st_current.Text().text(), "3");

        // A new category has no parts yet, so both lower grids empty; deleting it makes Z1's
        // category current again.
        categories().ue_insert(0);
        EXPECT_EQ(details(), " / ");
        categories().ue_delete(0);
        EXPECT_EQ(details(), "Z1 / ");
        Desk::settle();
        for (auto* grid : {&categories(), &parts(), &stock()}) {
            // Browsing, and a row added and removed again, must leave nothing to save in any of
            // the grids.
            EXPECT_EQ(grid->ue_closequery(), 1);
            grid->uf_setlinkage(false);
        }
    }
    // Scroll hides nothing: all five parts stay, and only the current row moves to the category's
    // first part, L1 in row 3.
    link(Linkage::Scroll);
    Desk::clickCell(categories(), 2, "spname");
    EXPECT_EQ(parts().GetRow(), 3);
    EXPECT_EQ(parts().RowCount(), 5);
}

TEST_F(LinkedGrids, WhereNoMasterIsLeftNoDetailIsShown) {
    link(Linkage::Retrieve);
    execute("delete from sys_sp_type");
    EXPECT_EQ(categories().inv_linkage->uf_retrieve(), 1);
    EXPECT_EQ(details(), " / ");
    // Without a master row there is no key to take over, so the insert is refused and the grid
    // stays empty.
    EXPECT_EQ(parts().ue_insert(0), -1); // would belong to nobody
    EXPECT_EQ(parts().RowCount(), 0);
}

TEST_F(LinkedGrids, DetailsStayWhenTheyAreAskedForOfNoStoredMaster) {
    link(Linkage::Retrieve);
    auto& linkage = *parts().inv_linkage;
    EXPECT_EQ(linkage.uf_retrievedetails(0), -1);
    // A new row that isn't current may be asked for its details without emptying those on display.
    // They go only when SetRow() makes it the current one.
    const long added = categories().InsertRow(0);
    EXPECT_EQ(linkage.uf_retrievedetails(added), 1);
    EXPECT_EQ(details(), "J1 J2 / B-07 A-01");
    categories().SetRow(added);
    EXPECT_EQ(details(), " / ");
}

TEST_F(LinkedGrids, ADetailThatMatchesByNoColumnTakesNewRows) {
    link(Linkage::Scroll);
    // Without column pairs there is no key to copy, so the insert succeeds with an empty lb, the
    // blank end of the string below.
    parts().inv_linkage->uf_resetarguments();
    EXPECT_EQ(parts().ue_insert(0), 1);
    EXPECT_EQ(texts(parts(), "lb"), "01 01 02 02 O'3 ");
}

TEST_F(LinkedGrids, AChainIsSavedInOrderAndCompletedAfterAFailure) {
    link(Linkage::Filter);
    categories().ue_insert(0);
    EXPECT_EQ(parts().ue_insert(0), -1) << "there is no key to take over yet";
    Desk::enter(categories(), 4, "sptype", "04");
    Desk::enter(categories(), 4, "spname", "轮胎");
    // Tells the linkage of the key typed since the insert; the next new part then takes over 04.
    categories().ue_rowchanged();
    parts().ue_insert(0);
    EXPECT_EQ(texts(parts(), "lb"), "04");
    Desk::enter(parts(), 1, "bm", "T1");

    Linkage& root = *categories().inv_linkage;
    Desk::answer(1);
    // The new part has no name yet, so the save from the root fails and the cursor is put on the
    // missing field.
    EXPECT_EQ(root.uf_update(), -1);
    EXPECT_EQ(Desk::lastBox().text, "第1条记录的配件名称不允许为空！");
    EXPECT_EQ(parts().GetColumnName(), "mc");
    Desk::enter(parts(), 1, "mc", "轮胎 195/65");

    // The category is written before its part. When the part fails, the category stays stored, no
    // transaction is left open, and one grid still has changes.
    Desk::failWrite("ba_car_partinfo_list");
    Desk::answer(1);
    Desk::answer(1);
    EXPECT_EQ(root.uf_update(), -1);
    EXPECT_EQ(Desk::lastBox().text, "数据库保存错误！");
    EXPECT_FALSE(sqlca.inTransaction());
    EXPECT_EQ(count("sys_sp_type where sptype = '04'"), 1);
    EXPECT_EQ(count("ba_car_partinfo_list where 配件编码 = 'T1'"), 0);
    EXPECT_EQ(root.uf_getupdatespending(), 1);

    QStringList statements;
    // The log points to a local list, so it is reset right after the save; this also keeps the
    // checks' own queries out of it.
    sqlca.log = &statements;
    EXPECT_EQ(root.uf_update(), 1);
    sqlca.log = nullptr;
    // The category was stored by the failed attempt and must not be written again.
    EXPECT_TRUE(statements.filter("sys_sp_type").isEmpty()) << statements.join('\n').toStdString();
    EXPECT_EQ(row("ba_car_partinfo_list", "配件名称 商品类别", "配件编码 = 'T1'"), "轮胎 195/65 04");
    EXPECT_EQ(root.uf_getupdatespending(), 0);

    parts().ue_delete(1);
    categories().ue_delete(4);
    // Deleting needs the reverse order, details before their master, or parts would for a while
    // belong to a category that is gone.
    root.uf_setupdatebottomup(true);
    statements.clear();
    sqlca.log = &statements;
    EXPECT_EQ(root.uf_update(), 1);
    sqlca.log = nullptr;
    const QString all = statements.filter("delete", Qt::CaseInsensitive).join(' ');
    EXPECT_LT(all.indexOf("ba_car_partinfo_list"), all.indexOf("sys_sp_type"));
    // Back to the three categories and five parts of the start.
    EXPECT_EQ(count("sys_sp_type") + count("ba_car_partinfo_list"), 8);
}

TEST_F(LinkedGrids, ARowWithUnsavedDetailsIsNotLeft) {
    link(Linkage::Retrieve);
    Desk::clickCell(parts(), 1, "mc");
    Desk::type(parts(), "x"); // not even accepted yet
    // Five ways to leave or remove the master row: click, key, SetRow, insert and delete. Each
    // must be turned down while Retrieve has an unsaved part, because reading another master's
    // parts would lose it.
    const auto tryToLeave = [&] {
        Desk::clickCell(categories(), 2, "spname");
        Desk::press(categories(), Qt::Key_PageDown);
        categories().SetRow(3);
        categories().ue_insert(0);
        categories().ue_delete(1);
    };
    tryToLeave();
    EXPECT_EQ(categories().GetRow(), 1);
    EXPECT_EQ(categories().RowCount(), 3);
    EXPECT_EQ(details(), "J1 J2 / B-07 A-01");
    // The save also takes in the text still being typed; after it the same click is allowed.
    EXPECT_EQ(categories().inv_linkage->uf_update(), 1);
    Desk::clickCell(categories(), 2, "spname");
    EXPECT_EQ(details(), "L1 L2 / ");
}

TEST_F(LinkedGrids, NewDetailsKeepTheirMaster) {
    for (const int style : {Linkage::Filter, Linkage::Retrieve}) {
        link(style);
        parts().ue_insert(0);
        Desk::enter(parts(), 3, "bm", "J3");
        Desk::enter(parts(), 3, "mc", "机油");
        // Filter only hides the new part, so its master may be left. The part must still be there
        // on return.
        if (style == Linkage::Filter) {
            Desk::clickCell(categories(), 2, "spname");
            EXPECT_EQ(texts(parts(), "bm"), "L1 L2");
        }
        // True only if the step raises exactly one box, so a silent refusal counts as a failure
        // too.
        const auto isRefused = [](const std::function<void()>& step) {
            const auto before = Desk::boxes().size();
            Desk::answer(1);
            step();
            return Desk::boxes().size() == before + 1;
        };
        if (style == Linkage::Retrieve) {
            EXPECT_TRUE(isRefused([&] { EXPECT_EQ(categories().ue_retrieve(), -1); }));
        }
        if (style == Linkage::Filter) {
            // Category 1 isn't current here, and its unsaved J3 is filtered out of sight, yet the
            // deletion must be refused.
            EXPECT_TRUE(isRefused([&] { categories().ue_delete(1); }));
        }
        Desk::clickCell(categories(), 1, "sptype");
        // A new key would cut off the parts that carry 01. Escape restores the old key, so that
        // the later steps can go on.
        Desk::type(categories(), "99");
        EXPECT_TRUE(isRefused([&] { EXPECT_EQ(categories().AcceptText(), -1); }));
        Desk::press(categories(), Qt::Key_Escape);
        EXPECT_EQ(texts(parts(), "bm"), "J1 J2 J3");
        Desk::enter(categories(), 1, "spname", "机油类"); // no key
        EXPECT_EQ(categories().inv_linkage->uf_update(), 1);
        EXPECT_EQ(row("ba_car_partinfo_list", "商品类别", "配件编码 = 'J3'"), "01");
        // Removes J3 so that the second style meets the same parts as the first.
        execute("delete from ba_car_partinfo_list where 配件编码 = 'J3'");
        for (auto* grid : {&categories(), &parts(), &stock()})
            grid->uf_setlinkage(false);
    }
}

TEST_F(LinkedGrids, AnUnsavedMasterWithDetailsIsNotReadAway) {
    link(Linkage::Filter);
    categories().ue_insert(0);
    Desk::enter(categories(), 4, "sptype", "04");
    Desk::enter(categories(), 4, "spname", "轮胎");
    categories().ue_rowchanged();
    parts().ue_insert(0);
    Desk::enter(parts(), 1, "bm", "T1");
    Desk::enter(parts(), 1, "mc", "轮胎 195/65");
    // Reading again would drop the unsaved category and its part, so it is refused. After the save
    // there are four rows to read, the three old ones and 04.
    Desk::answer(1);
    EXPECT_EQ(categories().ue_retrieve(), -1);
    EXPECT_EQ(categories().inv_linkage->uf_update(), 1);
    EXPECT_EQ(row("ba_car_partinfo_list a join sys_sp_type b on b.sptype = a.商品类别", "spname", "配件编码 = 'T1'"),
              "轮胎");
    EXPECT_EQ(categories().ue_retrieve(), 4);
}

TEST_F(LinkedGrids, AFailureNeverShowsAnotherMastersRows) {
    link(Linkage::Filter);
    parts().inv_linkage->uf_resetarguments();
    // Pairs the master's key with a column that the parts don't have, so the filter can't be
    // applied. The move is undone, and the details are empty rather than those of either category.
    parts().inv_linkage->uf_setarguments("sptype", "misspelt");
    Desk::clickCell(categories(), 2, "spname");
    EXPECT_EQ(categories().GetRow(), 1);
    EXPECT_EQ(details(), " / ");
    parts().inv_linkage->uf_resetarguments();
    parts().inv_linkage->uf_setarguments("sptype", "lb");
    Desk::clickCell(categories(), 2, "spname");
    EXPECT_EQ(details(), "L1 L2 / ");

    // What the user filters stays within the master's row.
    Desk::inNextWindow([&](Window&) {
        parts().SetFilter("xsj < 200");
        parts().Filter();
    });
    // Opens the window for which the steps above were registered, so the registration has to come
    // first.
    parts().ue_filter();
    EXPECT_EQ(details(), "L1 L2 / ");
}

TEST_F(LinkedGrids, OnlyARefusalStopsOne) {
    struct Unchecked : u_dw_grid_new {
        using u_dw_grid_new::u_dw_grid_new;
        // A hook that returns 0 doesn't refuse: ue_save() passes the 0 on, but the row is stored.
        int ue_update_before() override { return 0; }
    } grid(sheet, "d_test_categories", {0, 0, 100, 100});
    grid.Retrieve();
    grid.SetItem(1, "spname", "机油类");
    EXPECT_EQ(grid.ue_save(), 0);
    EXPECT_EQ(row("sys_sp_type", "spname", "sptype = '01'"), "机油类");

    link(Linkage::Retrieve);
    // Finding no rows is a success, not a failure, or a master without details could never be
    // entered.
    EXPECT_EQ(stock().inv_linkage->uf_retrievedetails(2), 1) << "there are none";
    for (int time = 0; time < 2; ++time)
        EXPECT_EQ(stock().inv_linkage->uf_filterdetails(0), 1);
    // Takes out the middle of the chain; the categories must still move without it.
    parts().uf_setlinkage(false);
    Desk::press(categories(), Qt::Key_Down);
    EXPECT_EQ(categories().GetRow(), 2);
}

TEST_F(LinkedGrids, GridsFormNoCircleAndLeaveWhenTheyGo) {
    link(Linkage::Filter);
    Linkage& root = *categories().inv_linkage;
    // Stock already hangs below the categories, so making it their master would close a circle, as
    // would linking a grid to itself.
    EXPECT_EQ(root.uf_linkto(&stock()), -1);
    EXPECT_EQ(root.uf_linkto(&categories()), -1);
    // Created with new so that it can be deleted while still linked. The walk after the deletion
    // must no longer meet it.
    auto* passing = new u_dw_grid_new(sheet, "d_test_parts", {0, 0, 100, 100});
    passing->uf_setlinkage(true);
    EXPECT_EQ(passing->inv_linkage->uf_linkto(&categories(), "passing"), 1);
    Linkage::Grids sequence;
    EXPECT_EQ(root.uf_createupdatesequence(sequence), 1);
    // A branch is followed to its end before the next one: stock, below parts, comes before the
    // second detail of the categories.
    EXPECT_EQ(sequence, Linkage::Grids({&categories(), &parts(), &stock(), passing}));
    delete passing;
    EXPECT_EQ(root.uf_getupdatespending(), 0);
    EXPECT_EQ(root.uf_triggerevent("ue_modify"), 1);
    EXPECT_EQ(root.uf_triggerevent("ue_nothing"), -1);

    u_dw_grid_new* top = nullptr;
    EXPECT_EQ(stock().inv_linkage->uf_findroot(top), 1);
    EXPECT_EQ(top, &categories());
    // Unlinking the middle grid cuts both ways: stock becomes a root of its own, and the
    // categories have no partner left.
    EXPECT_EQ(parts().inv_linkage->uf_unlink(), 1);
    EXPECT_TRUE(stock().inv_linkage->uf_isroot());
    EXPECT_FALSE(root.uf_islinked());
}

TEST_F(LinkedGrids, TheArrowKeyGoesThroughAHundredThousandRows) {
    // Inserted once for both styles, on top of the three categories there. A hundred steps from
    // row 1 end at row 101, and each makes the details follow, so work that grows with the number
    // of rows would be felt a hundred times.
    execute("with recursive n(i) as (select 1 union all select i + 1 from n where i < 100000) "
            "insert into sys_sp_type (sptype, spname) select 'X' || i, '类别' || i from n");
    for (const int style : {Linkage::Filter, Linkage::Retrieve}) {
        link(style);
        ASSERT_GT(categories().RowCount(), 100000);
        for (int step = 0; step < 100; ++step)
            Desk::press(categories(), Qt::Key_Down);
        EXPECT_EQ(categories().GetRow(), 101);
        for (auto* grid : {&categories(), &parts(), &stock()})
            grid->uf_setlinkage(false);
    }
}
