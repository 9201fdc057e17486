/*
 * Turns a password into a text with everything needed to check it again: rounds, salt and key.
 * Checking takes rounds and salt from the stored text, derives the key anew and compares the whole
 * texts.
 */
#include "host/login/password.h"

#include "runtime/values/fault.h"

#include <QRandomGenerator>
#include <QStringList>
#include <openssl/evp.h>

namespace {
// Applies to new hashes only, so it can be raised without making stored ones invalid.
constexpr int rounds = 300000;
constexpr int bytes = 32;
constexpr int shortest = 6;

// "rounds$salt$key": later versions may take more rounds and still know older hashes.
QString describe(const QString& password, int rounds, const QByteArray& salt) {
    const QByteArray typed = password.toUtf8();
    QByteArray key(bytes, '\0');
    if (PKCS5_PBKDF2_HMAC(typed.constData(), int(typed.size()), reinterpret_cast<const uchar*>(salt.constData()),
                          int(salt.size()), rounds, EVP_sha256(), bytes, reinterpret_cast<uchar*>(key.data())) != 1)
        throw Fault("密码无法计算：加密程序库不能使用。");
    // Base64 contains no $, so splitting gives exactly three parts. A 16 byte salt takes 24
    // characters and the key 44, which makes 76 in all with 300000 rounds.
    return QString("%1$%2$%3").arg(rounds).arg(salt.toBase64(), key.toBase64());
}
} // namespace

QString Password::hash(const QString& password) {
    quint32 salt[4];
    QRandomGenerator::system()->fillRange(salt);
    return describe(password, rounds, QByteArray(reinterpret_cast<const char*>(salt), sizeof salt));
}

bool Password::matches(const QString& password, const QString& hash) {
    const QStringList parts = hash.split('$');
    // toInt gives 0 for what is no number, so such a text is refused too.
    if (parts.size() != 3 || parts[0].toInt() < 1)
        return false;
    const QString typed = describe(password, parts[0].toInt(), QByteArray::fromBase64(parts[1].toLatin1()));
    // The loop below indexes both texts by one length.
    if (typed.size() != hash.size())
        return false;
    int differences = 0; // all characters are compared, so that the time tells nothing
    for (qsizetype i = 0; i < hash.size(); ++i)
        differences |= typed[i].unicode() ^ hash[i].unicode();
    return differences == 0;
}

QString Password::objection(const QString& password, const QString& repeated) {
    if (password.size() < shortest)
        return QString("密码至少要有 %1 个字符。").arg(shortest);
    return password == repeated ? QString() : "两次输入的密码不一样。";
}
