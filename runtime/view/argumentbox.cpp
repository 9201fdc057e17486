/*
 * Builds a form with one field per argument of the definition, waits for the user in a nested
 * event loop and turns the fields into values. Dates are checked when the user accepts, so the
 * code behind the loop needs no check of its own. On cancelling the box, `arguments` is left as it
 * was.
 */
#include "runtime/view/argumentbox.h"

#include "runtime/values/format.h"
#include "runtime/window/hooks.h"
#include "runtime/window/messagebox.h"
#include "runtime/window/script.h"
#include "runtime/window/windowlife.h"

#include <QDialog>
#include <QDialogButtonBox>
#include <QFormLayout>
#include <QLineEdit>
#include <QPushButton>

bool askForArguments(const Definition& definition, std::vector<Any>& arguments) {
    Script::aboutToWait(QStringLiteral("检索条件"));
    // A hook answers in place of the box, but only after the script has been told of the wait.
    if (Hooks::arguments)
        return Hooks::arguments(arguments);

    QDialog box;
    box.setWindowTitle(QStringLiteral("检索条件"));
    box.setWindowModality(Qt::ApplicationModal);
    auto* rows = new QFormLayout(&box);
    rows->setContentsMargins(24, 22, 20, 16);
    rows->setVerticalSpacing(10);
    std::vector<QLineEdit*> fields;
    for (const auto& argument : definition.arguments) {
        // The box owns the fields; `fields` keeps them in the order of the arguments, and the
        // loops below pair them by index.
        auto* field = fields.emplace_back(new QLineEdit(argument.offered, &box));
        field->setMinimumWidth(220);
        if (Any::isDate(argument.type))
            field->setPlaceholderText(QStringLiteral("yyyy-mm-dd"));
        rows->addRow(argument.label, field);
    }
    auto* buttons = new QDialogButtonBox(&box);
    buttons->addButton(QStringLiteral("确定"), QDialogButtonBox::AcceptRole);
    buttons->addButton(QStringLiteral("取消"), QDialogButtonBox::RejectRole);
    rows->addRow(buttons);
    // Acceptance passes through this check first: at the first wrong date the box stays open, with
    // that text selected. Empty dates pass and become null later.
    QObject::connect(buttons, &QDialogButtonBox::accepted, &box, [&] {
        for (size_t n = 0; n < fields.size(); ++n) {
            const QString text = fields[n]->text().trimmed();
            if (!Any::isDate(definition.arguments[n].type) || text.isEmpty())
                continue;
            const auto day = Format::parseDay(text);
            if (!day) {
                MessageBox("提示", "“" + text + "”不是日期。" + Format::dayAdvice(text));
                fields[n]->selectAll();
                return fields[n]->setFocus();
            }
            // Written back in the default form of a date, so the value read below doesn't depend
            // on how it was typed.
            fields[n]->setText(String(*day).text());
        }
        box.accept();
    });
    QObject::connect(buttons, &QDialogButtonBox::rejected, &box, &QDialog::reject);

    WindowLife::putAbove(box, WindowLife::active());
    Script::Loop loop;
    // `finished` comes after accepting and rejecting alike, so either way the loop ends.
    QObject::connect(&box, &QDialog::finished, &box, [&] { loop.quit(); });
    box.show();
    loop.exec();
    if (box.result() != QDialog::Accepted)
        return false;
    arguments.clear();
    for (size_t n = 0; n < fields.size(); ++n) {
        const auto text = fields[n]->text();
        // Blanks alone mean null for a number or date, while a text argument keeps them as typed.
        const bool isNull = text.trimmed().isEmpty() && definition.arguments[n].type != Any::StringType;
        arguments.push_back(isNull ? Any() : Any(text));
    }
    return true;
}
