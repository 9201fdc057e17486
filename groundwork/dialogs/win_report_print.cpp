/*
 * Collects pages, copies and printer from the controls and hands them with the DataWindow to
 * Printing::print(). open() must have set report before print() runs. A refused page range or a
 * failed print leaves the window open.
 */
#include "groundwork/dialogs/win_report_print.h"

#include "runtime/print/printing.h"

static WindowClass<win_report_print> win_report_print_("win_report_print");

win_report_print::win_report_print() {
    Title("打印");
    Resize(1410, 708);
    ddlb_printer.addItems(Printing::printers() << "PDF 文件");
    ddlb_printer.Text(Printing::printer());
    // The current printer isn't in the list, so the last entry, the PDF file, is taken.
    if (ddlb_printer.Selected() == 0)
        ddlb_printer.SelectItem(ddlb_printer.TotalItems());
    rb_all.Checked(true);
    em_copies.Text("1");
    for (EditMask* const page : {&em_from, &em_to})
        connect(page, &QLineEdit::textEdited, this, [this] { rb_range.Checked(true); });
    cb_ok.Default(true);
    cb_cancel.Cancel(true);
    cb_ok.clicked += [this] { print(); };
    cb_cancel.clicked += [this] { Close(*this); };
}

void win_report_print::open() {
    w_response::open();
    report = &existing(Message.parm<DataWindow*>());
}

void win_report_print::print() {
    Printing::Job job;
    if (rb_range.Checked()) {
        if (em_from.Text().isEmpty() && em_to.Text().isEmpty()) {
            MessageBox("打印", "请填写要打印的页码。");
            return em_from.SetFocus();
        }
        job.from = std::max(1, int(em_from.Number().toInt()));
        job.to = int(em_to.Number().toInt());
        // An end of 0 isn't compared, so 5 to 0 passes while 5 to 3 is refused.
        if (job.to > 0 && job.to < job.from) {
            MessageBox("打印", "起始页码比结束页码大，请重新填写。");
            return em_from.SetFocus();
        }
    }
    job.copies = std::max(1, int(em_copies.Number().toInt()));
    // The PDF entry is known by its place alone, so it must stay the last.
    const bool intoFile = ddlb_printer.Selected() == ddlb_printer.TotalItems();
    Printing::setPrinter(intoFile ? QString() : ddlb_printer.Text().text());
    if (Printing::print(existing(report), job) == 1)
        Close(*this);
}
