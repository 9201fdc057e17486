/*
 * Deletes records only while nothing refers to their codes. release counts the references and runs
 * the steps within one posting, then tells the user why it was refused or failed. deleteCurrent
 * calls it twice, around the user's confirmation.
 */
#include "catalog/controls/needs.h"

#include "runtime/window/messagebox.h"

Released release(const Needs& needs, const std::vector<String>& codes, const std::function<void(Posting&)>& steps,
                 const String& failure) {
    const Need* found = nullptr;
    const Posted done = post(sqlca, [&](Posting& posting) {
        for (const Need& need : needs) {
            for (const String& code : codes) {
                Long rows;
                posting.select(need.count, {code}, rows);
                if (rows > 0) {
                    // Points into the caller's needs, so its caption and message can still be read
                    // after the posting has ended.
                    found = &need;
                    posting.refuse(need.message.text());
                }
            }
        }
        if (steps)
            steps(posting);
    });
    if (found)
        MessageBox(found->caption, found->message);
    else if (!done)
        MessageBox("错误", failure + "\r\n" + done.why);
    return done ? Released::Yes : found ? Released::Needed : Released::Failed;
}

void deleteCurrent(DataStore& rows, const Needs& needs, const String& code, const QStringList& called,
                   const QString& lost) {
    // Asks without steps first, so that nobody confirms a deletion that can't happen. The second
    // call counts again, as a reference may have been added while the question was open.
    if (release(needs, {code}) != Released::Yes)
        return;
    const Record shown = rows.record(rows.GetRow());
    QStringList names;
    for (const QString& column : called)
        names << rows.GetItemString(rows.GetRow(), column).text();
    if (!isYes("注意", "是否真的删除 " + names.join(' ').trimmed() + " ？" + lost))
        return;
    if (release(needs, {code}, [&](Posting& posting) { posting.remove(rows, shown); }) == Released::Yes)
        rows.DeleteRow(rows.rowOf(shown)); // the next one is current
    rows.retrieve(rows.arguments());
}
