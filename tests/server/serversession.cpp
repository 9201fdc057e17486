/*
 * Plays the database server for one connection: it takes a message, carries it out on an embedded
 * database and builds the reply in out. Batches and calls both end in run(), which handles one
 * statement, turns a refusal into a server error and tells whether the batch goes on. execute()
 * lets control() deal with transactions and questions about the server, checks the rest against
 * some of the server's own rules and then runs it. inTransaction tells what the client began;
 * isLocked tells whether the embedded database has begun a transaction too.
 */
#include "tests/server/serversession.h"

#include "runtime/database/tokenizer.h"

#include <QRegularExpression>

namespace {
// What a server says in place of the embedded database.
QString inItsWords(const DatabaseError& error, int& number) {
    // After the full-width colon comes a list such as "t.a, t.b". From it table becomes t, and the
    // index below t_a_b, since the prefix is removed everywhere and the separators turn into
    // underscores.
    const QString column = error.text().section("：", 1), table = column.section('.', 0, 0);
    if (error.duplicate) {
        number = 2601;
        return QString("Cannot insert duplicate key row in object 'dbo.%1' with unique index '%1_%2'. "
                       "The duplicate key value is (x).")
            .arg(table, QString(column).remove(table + '.').replace(", ", "_"));
    }
    if (error.text().startsWith("不能为空")) {
        number = 515;
        return QString("Cannot insert the value NULL into column '%1', table 'garage.dbo.%2'; column does not allow "
                       "nulls. INSERT fails.")
            .arg(column.section('.', 1), table);
    }
    if (error.text().contains("占用")) {
        number = 1222;
        return "Lock request time out period exceeded.";
    }
    // Whatever matches no case above keeps its own text.
    number = 50000;
    return error.text();
}

// A name in `order by` that two columns of the result have.
QString ambiguousName(const QString& sql) {
    QStringList names, sorted;
    int depth = 0;
    const auto tokens = tokenize(sql);
    enum { Columns, Tables, Order } part = Columns;
    // Looks back by one token: before a comma, a from or the end stands the last name of a column,
    // be it an alias or the column itself. For "select a.x, b.x from a, b order by x" names holds
    // x twice, and x is returned. Starting at 1 keeps i - 1 in range.
    for (size_t i = 1; i < tokens.size(); ++i) {
        const Token &token = tokens[i], &before = tokens[i - 1];
        // The step back to the outer level comes one token after the closing bracket, so the
        // bracket itself is still skipped. In "f(a) b," the name found is b.
        depth += token.is("(") ? 1 : before.is(")") ? -1 : 0;
        if (depth > 0)
            continue;
        const bool ends = token.is(",") || token.is("from") || token.kind == Token::End;
        if (part == Columns && ends && before.isName())
            names << before.text.toLower();
        // A qualified name such as a.x is never ambiguous and is left out: a has a point after it
        // and x one before it. i - 2 stays in range, because Order begins at index 1 at the
        // earliest.
        if (part == Order && before.isName() && !token.is(".") && !tokens[i - 2].is("."))
            sorted << before.text.toLower();
        // Words inside brackets don't get this far, so a subquery doesn't change the part. A union
        // ends the search without a finding.
        if (token.is("from"))
            part = Tables;
        else if (token.is("order"))
            part = Order;
        else if (token.is("union"))
            return {};
    }
    for (const QString& name : sorted)
        if (names.count(name) > 1)
            return name;
    return {};
}

// A word of the server's language that stands where a name does, without brackets around it.
QString reservedName(const QString& sql) {
    // Words that belong in the four kinds of statements below, such as from, where, order and set,
    // are left out; otherwise ordinary queries would be refused.
    static const QStringList words =
        QString("add alter any authorization backup begin break browse bulk cascade check checkpoint close clustered "
                "collate column commit compute constraint contains containstable continue create current current_date "
                "current_time current_timestamp current_user cursor database dbcc deallocate declare default deny "
                "disk distributed double drop dump errlvl escape except exec execute exit external fetch file "
                "fillfactor for foreign freetext freetexttable full function goto grant holdlock identity "
                "identity_insert identitycol if index intersect key kill lineno load merge national nocheck "
                "nonclustered of off offsets open opendatasource openquery openrowset openxml option over percent "
                "pivot plan precision primary print proc procedure public raiserror read readtext reconfigure "
                "references replication restore restrict return revert revoke rowcount rowguidcol rule save schema "
                "securityaudit session_user setuser shutdown some statistics system_user table tablesample textsize "
                "to tran transaction trigger truncate tsequal unpivot unique updatetext use user varying view waitfor "
                "while with writetext ")
            .split(' ', Qt::SkipEmptyParts);
    const auto tokens = tokenize(sql);
    // Other statements, such as create table, use the listed words rightly and aren't searched.
    const Token& verb = tokens.front();
    if (verb.is("select") || verb.is("insert") || verb.is("update") || verb.is("delete"))
        for (const Token& token : tokens)
            if (token.kind == Token::Word && words.contains(token.text, Qt::CaseInsensitive))
                return token.text;
    return {};
}
} // namespace

ServerSession::ServerSession(const TestServer& server) : server(server), database(server.file()) {
    // SQLite then doesn't wait for the disk when it commits, which test data can do without.
    database.run("pragma synchronous = off");
    // The embedded transaction begins here, with the first statement that writes, and not when the
    // client asks for one.
    database.starting = [this](const QString&, bool writes) {
        if (writes)
            lock();
    };
}

// Reading locks nothing, and each select sees what others have committed until then.
void ServerSession::lock() {
    // Outside a transaction a statement stands by itself. Within one, only the first write may
    // begin it, because SQLite refuses a second begin.
    if (!inTransaction || isLocked)
        return;
    database.begin();
    isLocked = true;
}

QByteArray ServerSession::answer(Tds::Message kind, const QByteArray& message) {
    ++roundTrips;
    // The reply is built anew for each message. A dropped connection leaves this method as an
    // exception that carries what had been written until then.
    out.bytes.clear();
    Tds::Reader reader(message);
    switch (kind) {
    case Tds::Greeting:
        // version, no encryption, no instance, no parallel results
        return QByteArray::fromHex("0000150006"
                                   "01001b0001"
                                   "02001c0001"
                                   "04001d0001"
                                   "ff"
                                   "100000000000"
                                   "02"
                                   "00"
                                   "00");
    case Tds::Login:
        logIn(reader);
        break;
    case Tds::Batch:
        reader.skipHeaders();
        // The rest of the message is text of two bytes per character.
        batch(reader.text((message.size() - reader.position) / 2));
        break;
    case Tds::Call:
        reader.skipHeaders();
        call(reader);
        break;
    case Tds::Cancel:
        out.done(Tds::Writer::OfBatch, Tds::Writer::Cancelled);
        break;
    default:
        throw Fault(QString("the test server doesn't know messages of kind %1").arg(kind));
    }
    return out.bytes;
}

void ServerSession::logIn(Tds::Reader& login) {
    // At place stand two 16-bit numbers: where the text starts and how many characters it has,
    // hence twice that in bytes. Each call sets the position anew, so fields can be read in any
    // order.
    const auto field = [&](qsizetype place) {
        login.position = place;
        const auto start = login.number<quint16>(), size = login.number<quint16>();
        login.position = start;
        return login.take(size * 2);
    };
    QByteArray password = field(44);
    // Undoes what the client did, which was to swap the halves of each byte and then apply 0xA5.
    // The letter A, 0x41, arrives as 0xB1; 0xB1 ^ 0xA5 is 0x14, and swapping gives 0x41 again. The
    // cast cuts off what the shift pushes above eight bits.
    for (char& byte : password) {
        const quint8 swapped = quint8(byte) ^ 0xA5;
        byte = char(swapped << 4 | swapped >> 4);
    }
    const auto text = [](const QByteArray& bytes) {
        return QString(reinterpret_cast<const QChar*>(bytes.constData()), bytes.size() / 2);
    };
    // Only the password decides; the user name isn't looked at.
    if (text(password) == "geheim")
        return out.welcome(text(field(68)), server.version);
    out.error(18456, "Login failed for user 'office'.");
    out.done(Tds::Writer::OfBatch, Tds::Writer::Failed);
}

// Statements stand between semicolons.
void ServerSession::batch(const QString& sql) {
    QStringList statements;
    qsizetype start = 0;
    // The End token closes the last statement even without a semicolon. Empty pieces, such as the
    // one after a final semicolon, are dropped.
    for (const Token& token : tokenize(sql))
        if (token.is(";") || token.kind == Token::End) {
            if (const QString statement = sql.mid(start, token.position - start).trimmed(); !statement.isEmpty())
                statements << statement;
            start = token.position + 1;
        }
    // The last statement has to be known, because its closing mark must not announce further
    // results. When run() answers false, the remaining statements aren't carried out.
    for (qsizetype i = 0; i < statements.size(); ++i)
        if (!run(statements[i], {}, Tds::Writer::OfBatch, i + 1 == statements.size()))
            return;
}

void ServerSession::call(Tds::Reader& message) {
    // 0xFFFF says that the number of a procedure follows in place of a name. A call by name gives
    // 0 here and is refused.
    const int procedure = message.number<quint16>() == 0xFFFF ? message.number<quint16>() : 0;
    if (procedure != Tds::ExecuteSql)
        throw Fault(QString("the test server doesn't know procedure %1").arg(procedure));
    message.take(2);
    const QString statement = message.parameter().toString().text(),
                  declarations = message.parameter().toString().text();
    Values values;
    while (!message.atEnd())
        values.push_back(message.parameter());
    // What is longer than declared is cut, and nobody is told.
    static const QRegularExpression declared("@P(\\d+) NVARCHAR\\((\\d+)\\)");
    // For "@P1 NVARCHAR(10)" the first value is cut to 10 characters. A declaration without a
    // number in its brackets doesn't match, and null stays null. at() throws if a declared
    // parameter has no value.
    for (auto each = declared.globalMatch(declarations); each.hasNext();) {
        const auto match = each.next();
        Any& value = values.at(match.captured(1).toUInt() - 1);
        if (!value.isNull())
            value = value.toString().text().left(match.captured(2).toInt());
    }
    // Never marked as the last, since a status and the end of the call follow. After a failure
    // run() has already written that end.
    if (!run(statement, values, Tds::Writer::InCall, false))
        return;
    out.status(0);
    out.done(Tds::Writer::OfCall, Tds::Writer::Last);
}

bool ServerSession::run(const QString& sql, const Values& values, Tds::Writer::Scope scope, bool isLast) {
    const auto mishap = server.mishap ? server.mishap(sql) : TestServer::Mishap();
    // Number 0 means a broken connection: Dropped isn't caught below, so it leaves with the bytes
    // written so far. Another number takes the path of an ordinary refusal.
    const auto strike = [&] {
        if (mishap.number == 0)
            throw Dropped{out.bytes};
        throw Refusal{mishap.number, mishap.text, mishap.endsTransaction};
    };
    Tds::Result result;
    try {
        if (mishap.when == TestServer::Mishap::Before)
            strike();
        try {
            execute(sql, values, result);
        } catch (const DatabaseError& error) {
            // Such an error keeps its code in the text, "-5 text" for instance, goes out under
            // 50267 and ends the transaction. Others are put into the server's words and end only
            // the statement.
            const bool isRule = error.code < 0; // thrown by a trigger
            int number = 50267;
            const QString text =
                isRule ? QString("%1 %2").arg(error.code).arg(error.text()) : inItsWords(error, number);
            throw Refusal{number, text, isRule};
        }
        // Written before a mishap of the kind After strikes, so the client can get the whole
        // result and still an error or a broken connection, with the statement already carried
        // out.
        if (!result.columns.empty())
            out.rows(result);
        if (mishap.when == TestServer::Mishap::After)
            strike();
    } catch (const Refusal& refusal) {
        if (refusal.endsTransaction && inTransaction)
            end(&Connection::rollback);
        out.error(refusal.number, refusal.text);
        if (refusal.endsTransaction)
            out.error(3609, "The transaction ended in the trigger. The batch has been aborted.");
        else
            out.error(3621, "The statement has been terminated.", 0);
        // Only a batch goes on, and only if the transaction wasn't ended and something follows.
        // When the second of three statements is refused, the third still runs; after an error
        // from a trigger it doesn't.
        const bool goesOn = !refusal.endsTransaction && !isLast && scope == Tds::Writer::OfBatch;
        out.done(scope == Tds::Writer::InCall ? Tds::Writer::OfCall : scope,
                 Tds::Writer::Failed | (goesOn ? Tds::Writer::More : 0));
        return goesOn;
    }
    out.done(scope, Tds::Writer::Counted | (isLast ? 0 : Tds::Writer::More), result.hit);
    return true;
}

void ServerSession::execute(const QString& sql, const Values& values, Tds::Result& result) {
    if (control(sql, result))
        return;
    // The statement is checked before it is prepared, so one that is refused here has changed
    // nothing.
    if (const QString name = ambiguousName(sql); !name.isEmpty())
        throw Refusal{209, "Ambiguous column name '" + name + "'."};
    if (const QString word = reservedName(sql); !word.isEmpty())
        throw Refusal{156, "Incorrect syntax near the keyword '" + word + "'."};
    // Finds a quoted constant after a comma, as in "group by a, 'x'".
    static const QRegularExpression groupedByNothing("\\bgroup by\\b.*,\\s*N?'[^']*'\\s*(,|order|$)");
    if (sql.contains(groupedByNothing))
        throw Refusal{164, "Each GROUP BY expression must contain at least one column that is not an outer reference."};
    // Translates into what the embedded database understands. Numbered parameters become plain
    // question marks that are filled from left to right, so a statement must use @P1, @P2 and so
    // on in this order and once each.
    QString known = sql;
    known.replace(QRegularExpression("@P\\d+"), "?")
        .replace("try_convert", "convert")
        .remove("if object_id('schema_version') is not null ");
    const auto statement = database.prepare(known);
    for (size_t i = 0; i < values.size(); ++i)
        statement->bind(int(i) + 1, values[i]);
    while (statement->step()) {
        std::vector<Any> row;
        for (int column = 0; column < statement->columnCount(); ++column)
            row.push_back(statement->value(column));
        result.rows.push_back(std::move(row));
    }
    for (int column = 0; column < statement->columnCount(); ++column) {
        // The last value in the column that isn't null decides its type. A column with nothing but
        // nulls, or a result without rows, counts as text.
        Schema::Type type = Schema::Text;
        for (const auto& row : result.rows)
            if (const Any& value = row[size_t(column)]; !value.isNull())
                type = value.type() == Any::LongType       ? Schema::Integer
                       : value.type() == Any::DecimalType  ? Schema::Amount
                       : value.type() == Any::DateType     ? Schema::Date
                       : value.type() == Any::DateTimeType ? Schema::DateTime
                                                           : Schema::Text;
        result.columns.push_back(type);
    }
    // A statement without columns reports the rows it changed, one with columns the rows it
    // returned.
    result.hit = result.columns.empty() ? statement->rowsHit() : qint64(result.rows.size());
}

// The commit or rollback reaches the embedded database only if a write had begun a transaction
// there. A transaction that only read just clears the flag.
void ServerSession::end(void (Connection::*how)()) {
    if (isLocked)
        (database.*how)();
    inTransaction = isLocked = false;
}

// Answers whether the statement was dealt with here; false passes it on to the embedded database.
// The wording is compared exactly, including case, so the client has to write these statements
// just so.
bool ServerSession::control(const QString& sql, Tds::Result& result) {
    const auto says = [&](const char* begin) { return sql.startsWith(begin); };
    const auto answer = [&](qint64 number) {
        result = {{Schema::Integer}, {{Any(number)}}, 1};
        return true;
    };
    // Settings are accepted and have no effect.
    if (says("set "))
        return true;
    if (says("begin transaction")) {
        // Nothing begins in the embedded database yet; that is left to lock().
        inTransaction = true;
    } else if (says("if @@trancount > 0 rollback transaction")) {
        // A rollback without a transaction passes in silence, while a commit without one is
        // refused.
        if (inTransaction)
            end(&Connection::rollback);
    } else if (says("commit transaction")) {
        if (!inTransaction)
            throw Refusal{3902, "The COMMIT TRANSACTION request has no corresponding BEGIN TRANSACTION."};
        end(&Connection::commit);
    } else if (says("select @@trancount")) {
        // True becomes 1, so the count is 0 or 1 and knows no nesting.
        return answer(inTransaction);
    } else if (says("select @@identity")) {
        return answer(database.lastIdentity());
    } else if (says("select count(*) from information_schema.tables")) {
        return answer(!database.isEmpty());
    } else if (sql.contains("collation_name")) {
        bool isLike = false;
        static const QRegularExpression patterns("like '([^']*)'");
        // Turns the like patterns into regular expressions: "Latin1[_]General%" becomes
        // "^Latin1_General.*$". One pattern that fits the collation is enough.
        for (auto found = patterns.globalMatch(sql); found.hasNext();) {
            const QString pattern = found.next().captured(1).replace("[_]", "_").replace("%", ".*");
            isLike = isLike || QRegularExpression("^" + pattern + "$").match(server.collation).hasMatch();
        }
        return answer(isLike);
    } else if (sql.contains("is_read_committed_snapshot_on")) {
        // With snapshots on, readers don't wait for writers, so the answer is the opposite of
        // readsWait.
        return answer(!server.readsWait);
    } else {
        return false;
    }
    return true;
}
