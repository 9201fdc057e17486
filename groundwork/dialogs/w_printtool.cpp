/*
 * Previews the rows of a DataWindow on paper and prints them. Both entry functions go through
 * preview(), which packs the DataWindow and its titles into a str_printtool and opens the window
 * with it. There open() shares the rows of the source with dw_report but copies the layout, so
 * that titles, coverage and widths change on the copy alone. The page count is taken again after
 * setup and printing.
 */
#include "groundwork/dialogs/w_printtool.h"

#include "common/enterprise.h"
#include "groundwork/dialogs/coverage.h"
#include "groundwork/dialogs/gf_dw_printpreview_popup.h"
#include "runtime/values/functions.h"
#include "runtime/window/keyboard.h"

static WindowClass<w_printtool> w_printtool_("w_printtool");

// Grids get titles and page numbers here, print layouts have theirs.
static void preview(DataWindow& dw, const String& company, const String& title) {
    if (dw.AcceptText() != 1) // what is being typed is printed, too
        return;
    str_printtool print{.str_dw = &dw};
    if (std::as_const(dw).layout().style == Layout::Grid) {
        print.str_title_1 = company;
        print.str_title_2 = title;
        print.str_title_3 = "todaypage";
        print.str_align_3 = 3;
    }
    OpenWithParm("w_printtool", print, dw.window());
}

void gf_dw_printpreview_popup(DataWindow& dw) { preview(dw, "", dw.window()->Title()); }

void printReport(DataWindow& dw, const String& title) {
    if (dw.RowCount() < 1) {
        MessageBox("提示", "无打印数据");
        return;
    }
    preview(dw, gf_gs(), title);
}

w_printtool::w_printtool() : Window(Response) {
    Title("打印预览");
    Resize(5440, 2400);
    st_pages.Align(Qt::AlignRight | Qt::AlignVCenter);
    MaxBox(true);
    Resizable(true);
    dw_button.of_add("打印", "ue_print", "打印所有页");
    dw_button.of_add("打印设置", "ue_setup", "选择打印机和纸张");
    dw_button.of_add("导出", "ue_export", "保存为文件");
    dw_button.of_add();
    dw_button.of_add("放大", "ue_larger", "放大");
    dw_button.of_add("缩小", "ue_smaller", "缩小");
    dw_button.of_add();
    dw_button.of_add("首页", "ue_first", "首页");
    dw_button.of_add("上一页", "ue_prior", "上一页");
    dw_button.of_add("下一页", "ue_next", "下一页");
    dw_button.of_add("末页", "ue_last", "末页");
    dw_button.of_add();
    dw_button.of_add("关闭", "ue_close", "关闭");
}

void w_printtool::open() {
    const auto print = Message.parm<str_printtool>();
    DataWindow& source = existing(print.str_dw);
    // The data object brings a layout of its own. The copy made below replaces it, so that the
    // paper follows the source's layout as it stands now.
    dw_report.setDataObject(source.dataObject());
    dw_report.SetTransObject(sqlca); // for the lists of its columns
    source.ShareData(dw_report);
    dw_report.changeLayout() = std::as_const(source).layout();
    dw_report.changeLayout().fillWidth(0); // of the screen
    // sayCoverage() looks for the t_title that addTitles() may add, so it comes second. Both make
    // the header higher, so the pages are counted after them.
    addTitles(print);
    sayCoverage(dw_report, source);
    dw_report.Modify("datawindow.print.preview='yes' datawindow.print.preview.zoom='100'");
    countPages();
    dw_report.SetFocus();
}

void w_printtool::countPages() {
    st_pages.Text("共 " + QString::number(existing(Preview::of(dw_report)).count()) + " 页");
}

// Above the headings, over the middle of the page.
void w_printtool::addTitles(const str_printtool& print) {
    constexpr int lineHeight = 92, upright = 3282;
    const struct {
        const String& text;
        int underline;
        int size;
        Qt::Alignment align;
    } titles[] = {
        {print.str_title_1, print.str_underline_1, 16, Qt::AlignHCenter},
        {print.str_title_2, print.str_underline_2, 12, Qt::AlignHCenter},
        {print.str_title_3, print.str_underline_3, 9,
         print.str_align_3 == 1   ? Qt::AlignLeft
         : print.str_align_3 == 2 ? Qt::AlignHCenter
                                  : Qt::AlignRight},
    };
    Layout& layout = dw_report.changeLayout();
    // At least the width of `upright`, so that titles over a narrow grid still have room.
    const int width = std::max(layout.width(), upright);
    std::vector<LayoutObject> added;
    for (const auto& title : titles) {
        if (title.text.isEmpty())
            continue;
        LayoutObject line;
        // Addresses are compared, not texts: the second title gets the name that sayCoverage()
        // looks for even if another title reads the same. With all three given the names are
        // t_line_1, t_title and t_line_3.
        line.name = &title.text == &print.str_title_2 ? "t_title" : "t_line_" + QString::number(added.size() + 1);
        line.band = Band::Header;
        // The lines added so far give the position, so a title left out leaves no gap. Three
        // titles start at 0, 92 and 184, and each is 88 high.
        line.place = {0, int(added.size()) * lineHeight, width, lineHeight - 4};
        line.text.value = title.text.text();
        // This text is a marker and never printed as such: it becomes a computed line with the
        // date, the page and the number of pages.
        if (title.text == "todaypage") {
            line.kind = LayoutObject::Compute;
            line.text.expression = Expression("'打印日期：' + string(today(),'yyyy-mm-dd') + '    第 ' + page() + "
                                              "' 页，共 ' + pagecount() + ' 页'",
                                              DefinitionScope(existing(dw_report.definition())));
        }
        line.align = title.align | Qt::AlignVCenter;
        line.fontSize = title.size;
        line.bold = title.size > 9;
        line.underline = title.underline != 0;
        added.push_back(line);
    }
    if (added.empty())
        return;
    const int height = int(added.size()) * lineHeight;
    // Centres a grid under the titles: one 2000 wide moves right by (3282 - 2000) / 2 = 641.
    // Layouts of another style keep their place.
    const int shift = layout.style == Layout::Grid ? (width - layout.width()) / 2 : 0;
    // The titles aren't among the objects yet, so they stay at the top while the old header moves
    // down. All bands move sideways together, which keeps headings over their columns.
    for (LayoutObject& object : layout.objects)
        object.place.translate(shift, object.band == Band::Header ? height : 0);
    layout.header.height += height;
    layout.objects.insert(layout.objects.end(), added.begin(), added.end());
}

void w_printtool::resize(long, long width, long height) {
    dw_button.of_resize(int(width), dw_button.Height());
    dw_report.Resize(int(width), int(height) - dw_report.Y());
    st_pages.Move(int(width) - st_pages.Width() - 40, st_pages.Y());
}

void w_printtool::key(long code, long) {
    if (code == Keyboard::Enter)
        ue_print();
}

void w_printtool::ue_setup() {
    dw_report.PrintSetup();
    countPages();
}

void w_printtool::ue_print() {
    OpenWithParm("win_report_print", &dw_report, this);
    countPages(); // another printer may have other paper
}

// Scales by times / over in whole percents, multiplying first so that the fraction isn't lost: 100
// becomes 125 at 5 / 4, and 125 becomes 100 again at 4 / 5. Rounding down can make a way back
// inexact, as 125, 156, 124. The result stays within 25 and 400.
void w_printtool::zoom(int times, int over) {
    const long percent = long(Integer(dw_report.Describe("datawindow.print.preview.zoom")).toInt());
    dw_report.Modify("datawindow.print.preview.zoom='" + String(std::clamp(percent * times / over, 25L, 400L)) + "'");
}
