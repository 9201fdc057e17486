#pragma once

#include "catalog/controls/needs.h"
#include "common/parties/partners.h"
#include "groundwork/lists/w_base_template_basic3.h"

// What one list has of its own.
struct PartnerList {
    const Partners& partners;
    QString title;
    QSize size;
    QString object;                                  // what the grid shows
    QString card;                                    // the window that adds, changes and shows one
    Needs guards;                                    // keep partners from deletion; a list without any deletes nothing
    QStringList called;                              // columns that tell a partner from others when he is deleted
    String cannotChange = Null, cannotDelete = Null; // said of a row without a code
    bool (*mayAdd)() = [] { return true; };          // tells the user why not
};

// A list of customers or suppliers. They are added and changed on cards.
class w_partner_list : public w_base_template_basic3 {
    Q_OBJECT

public:
    explicit w_partner_list(const PartnerList& list);

public slots:
    void open() override;
    void ue_add() override;
    void ue_modify() override;
    void ue_del();

protected:
    void add(const String& area);
    QString openingOf(const String& code) const; // what is said of it when he is deleted
    String codeOf(long row) const;               // null when there is no row

    const PartnerList list;

private:
    void browse();
    void openCard(const String& model, const String& code);
};
