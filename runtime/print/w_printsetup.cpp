/*
 * Shows the report's present printer, paper and direction, and writes the choices into its layout
 * when the user confirms. Both lists carry an extra entry beside the real ones, PDF at the end of
 * the printers and the default at the start of the papers, so open() and confirm() must convert
 * positions the same way.
 */
#include "runtime/print/w_printsetup.h"

#include "runtime/print/pages.h"
#include "runtime/print/paper.h"
#include "runtime/print/printing.h"

static WindowClass<w_printsetup> w_printsetup_("w_printsetup");

w_printsetup::w_printsetup() : Window(Response) {
    Title("打印设置");
    Resize(1410, 708);
    ddlb_printer.addItems(Printing::printers() << "PDF 文件");
    ddlb_paper.AddItem("打印机默认纸张");
    for (const auto& size : Paper::sizes())
        ddlb_paper.AddItem(size.name);
    cb_ok.Default(true);
    cb_cancel.Cancel(true);
    cb_ok.clicked += [this] { confirm(); };
    cb_cancel.clicked += [this] { CloseWithReturn(*this, -1); };
}

void w_printsetup::open() {
    centre();
    report = &existing(Message.parm<DataWindow*>());
    ddlb_printer.Text(Printing::printer());
    // Nothing selected means that the current printer isn't in the list; the last entry, for PDF,
    // takes its place.
    if (ddlb_printer.Selected() == 0)
        ddlb_printer.SelectItem(ddlb_printer.TotalItems());
    const auto& sizes = Paper::sizes();
    const auto& layout = std::as_const(*report).DataStore::layout();
    const auto paper = std::ranges::find(sizes, layout.paperSize, &Paper::Size::code);
    // Positions count from 1, and 1 is the printer's default paper, so the first size, at index 0,
    // stands at 2.
    ddlb_paper.SelectItem(paper == sizes.end() ? 1 : paper - sizes.begin() + 2);
    const bool turned = Pages(*report).pageLayout().orientation() == QPageLayout::Landscape;
    direction = layout.landscape || turned ? 2 : 1;
    ddlb_direction.SelectItem(direction);
}

void w_printsetup::confirm() {
    auto& layout = existing(report).changeLayout();
    // An empty name is how Printing knows that PDF files are wanted.
    Printing::setPrinter(ddlb_printer.Selected() == ddlb_printer.TotalItems() ? QString() : ddlb_printer.Text().text());
    const auto paper = static_cast<size_t>(ddlb_paper.Selected());
    // The reverse of open(): position 2 is index 0, and the default entry is stored as 0.
    layout.paperSize = paper > 1 ? Paper::sizes()[paper - 2].code : 0;
    layout.paper = {};
    if (ddlb_direction.Selected() != direction) { // else each printer and paper has its own
        layout.landscape = ddlb_direction.Selected() == 2;
        layout.upright = !layout.landscape;
    }
    CloseWithReturn(*this, 1);
}
