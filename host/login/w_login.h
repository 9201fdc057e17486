#pragma once

#include "host/login/w_account.h"

// Answers the code of the user who may come in. Each wrong password makes the next try wait longer. The parameter is
// the user who came last.
class w_login : public w_account {
    Q_OBJECT

public:
    w_login();

public slots:
    void open() override;
    void key(long code, long flags) override; // Enter while the button is disabled
    void timer() override;

protected:
    QString objection() override;
    void refused() override;

private:
    int wait = 1;        // seconds
    QStringList awaited; // user and password that Enter confirmed too early
};
