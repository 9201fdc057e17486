/*
 * Turns captions and picture names into small line drawings. Glyph::of picks a drawing's name by
 * the words in a caption, and Glyph::draw reads that drawing's steps and strokes them at the size
 * and colour asked for. picture() serves callers that know a picture by name: it goes through the
 * table of aliases, draws into a pixmap and is handed to Pictures::draw during static
 * initialisation. The tables hang together by name: what commands and pictures lead to must be a
 * key of drawings, or nothing is drawn.
 */
#include "groundwork/toolbar/glyph.h"

#include "runtime/look/look.h"
#include "runtime/look/pictures.h"

#include <QGuiApplication>
#include <QHash>
#include <QPainter>
#include <QPainterPath>
#include <QRegularExpression>

namespace {
// Lines on a grid of 16 by 16: M x,y starts a line, L goes on, Z closes it, O x,y,r is a circle.
const QHash<QString, QByteArray> drawings = {
    {"add", "O 8,8,6 M 8,5 L 8,11 M 5,8 L 11,8"},
    {"new", "M 4,2 L 9,2 L 12,5 L 12,14 L 4,14 Z M 9,2 L 9,5 L 12,5 M 8,7.5 L 8,11.5 M 6,9.5 L 10,9.5"},
    {"copy", "M 6,5 L 13.5,5 L 13.5,14 L 6,14 Z M 3,11 L 3,2 L 10.5,2"},
    {"edit", "M 3,13 L 3.7,10 L 11,2.7 L 13.3,5 L 6,12.3 Z M 9.5,4.2 L 11.8,6.5"},
    {"delete", "M 3,4.5 L 13,4.5 M 6,4.5 L 6,2.5 L 10,2.5 L 10,4.5 M 4.5,4.5 L 5.2,14 L 10.8,14 L 11.5,4.5 "
               "M 7,7 L 7,11.5 M 9,7 L 9,11.5"},
    {"save", "M 2.5,2.5 L 11,2.5 L 13.5,5 L 13.5,13.5 L 2.5,13.5 Z M 5,2.5 L 5,6 L 10,6 L 10,2.5 "
             "M 4.5,13.5 L 4.5,9 L 11.5,9 L 11.5,13.5"},
    {"undo", "M 6,3 L 3,6 L 6,9 M 3,6 L 10,6 L 12.5,8 L 12.5,11 L 10,13 L 6,13"},
    {"refresh", "M 13,3 L 13,6.5 L 9.5,6.5 M 13,6.5 L 11,4 L 8,3 L 5,4 L 3,7 M 3,13 L 3,9.5 L 6.5,9.5 "
                "M 3,9.5 L 5,12 L 8,13 L 11,12 L 13,9"},
    {"print", "M 4.5,6 L 4.5,2 L 11.5,2 L 11.5,6 M 4.5,11.5 L 2,11.5 L 2,6 L 14,6 L 14,11.5 L 11.5,11.5 "
              "M 4.5,9.5 L 11.5,9.5 L 11.5,14 L 4.5,14 Z"},
    {"find", "O 7,7,4.5 M 10.3,10.3 L 14,14"},
    {"open", "M 2,13 L 2,3.5 L 6,3.5 L 7.5,5 L 13,5 L 13,7 M 2,13 L 4.5,7 L 15,7 L 12.5,13 Z"},
    {"filter", "M 2,3 L 14,3 L 9.5,8.5 L 9.5,13.5 L 6.5,12 L 6.5,8.5 Z"},
    {"sort", "M 4.5,3 L 4.5,13 M 2,10.5 L 4.5,13 L 7,10.5 M 9,4 L 14,4 M 9,8 L 12.5,8 M 9,12 L 11,12"},
    {"columns", "M 2,3 L 14,3 L 14,13 L 2,13 Z M 6,3 L 6,13 M 10,3 L 10,13 M 2,6 L 14,6"},
    {"export", "M 8,10 L 8,2 M 5,5 L 8,2 L 11,5 M 3,9 L 3,13.5 L 13,13.5 L 13,9"},
    {"check", "O 8,8,6 M 5,8.3 L 7.2,10.5 L 11,6"},
    {"uncheck", "O 8,8,6 M 5.7,5.7 L 10.3,10.3 M 10.3,5.7 L 5.7,10.3"},
    {"tree", "M 2,2 L 6,2 L 6,5 L 2,5 Z M 4,5 L 4,12.5 L 8,12.5 M 4,8 L 8,8 M 8,6.5 L 14,6.5 L 14,9.5 L 8,9.5 Z "
             "M 8,11 L 14,11 L 14,14 L 8,14 Z"},
    {"swap", "M 3,5.5 L 13,5.5 M 10.5,3 L 13,5.5 L 10.5,8 M 13,10.5 L 3,10.5 M 5.5,8 L 3,10.5 L 5.5,13"},
    {"money", "M 4,2.5 L 8,7 L 12,2.5 M 8,7 L 8,14 M 4.5,7.5 L 11.5,7.5 M 4.5,10.5 L 11.5,10.5"},
    {"zoom", "O 7,7,4.5 M 10.3,10.3 L 14,14 M 5,7 L 9,7 M 7,5 L 7,9"},
    {"smaller", "O 7,7,4.5 M 10.3,10.3 L 14,14 M 5,7 L 9,7"},
    {"setup", "M 2,4.5 L 14,4.5 M 2,8 L 14,8 M 2,11.5 L 14,11.5 O 5,4.5,1.4 O 11,8,1.4 O 7,11.5,1.4"},
    {"previous", "M 10,3 L 5,8 L 10,13"},
    {"next", "M 6,3 L 11,8 L 6,13"},
    {"first", "M 12,3 L 7,8 L 12,13 M 4,3 L 4,13"},
    {"last", "M 4,3 L 9,8 L 4,13 M 12,3 L 12,13"},
    {"exit", "M 9.5,3 L 3,3 L 3,13 L 9.5,13 M 6.5,8 L 14,8 M 11.5,5.5 L 14,8 L 11.5,10.5"},
    {"addline", "M 2,3 L 14,3 M 2,7 L 9,7 M 2,11 L 6.5,11 M 11.5,8.5 L 11.5,14.5 M 8.5,11.5 L 14.5,11.5"},
    {"deleteline", "M 2,3 L 14,3 M 2,7 L 9,7 M 2,11 L 6.5,11 M 9.5,9.5 L 13.5,13.5 M 13.5,9.5 L 9.5,13.5"},
    {"folder", "M 2,13 L 2,3.5 L 6,3.5 L 7.5,5.5 L 14,5.5 L 14,13 Z"},
    {"addfolder", "M 2,13 L 2,3.5 L 6,3.5 L 7.5,5.5 L 14,5.5 L 14,13 Z M 8,7.2 L 8,11.4 M 5.9,9.3 L 10.1,9.3"},
    {"deletefolder", "M 2,13 L 2,3.5 L 6,3.5 L 7.5,5.5 L 14,5.5 L 14,13 Z M 6.5,7.8 L 9.5,10.8 M 9.5,7.8 L 6.5,10.8"},
    {"editfolder",
     "M 2,13 L 2,3.5 L 6,3.5 L 7.5,5.5 L 14,5.5 L 14,13 Z M 6,11 L 6.4,9.4 L 9,7 L 10.2,8.2 L 7.6,10.7 Z"},
    {"locate", "O 8,8,4.3 M 8,1.5 L 8,5.2 M 8,10.8 L 8,14.5 M 1.5,8 L 5.2,8 M 10.8,8 L 14.5,8"},
    {"pick", "M 2.3,4.2 L 3.8,5.7 L 6.2,2.8 M 8.5,4.5 L 14,4.5 M 2.3,11.2 L 3.8,12.7 L 6.2,9.8 M 8.5,11.5 L 14,11.5"},
    {"bill", "M 3.5,2 L 12.5,2 L 12.5,14 L 10.2,12.4 L 8,14 L 5.8,12.4 L 3.5,14 Z M 6,5.5 L 10,5.5 M 6,8.5 L 10,8.5"},
    {"book", "M 8,4 L 2,2.5 L 2,12.5 L 8,14 L 14,12.5 L 14,2.5 L 8,4 L 8,14"},
    {"rows", "M 2,3 L 14,3 L 14,13 L 2,13 Z M 2,6.3 L 14,6.3 M 2,9.7 L 14,9.7"},
    {"flag", "M 4,14.5 L 4,2.5 L 13,2.5 L 10.8,5.5 L 13,8.5 L 4,8.5"},
    {"fault", "M 8,2.3 L 14.3,13.5 L 1.7,13.5 Z M 8,6.5 L 8,9.8 M 8,11.6 L 8,11.7"},
    {"question", "O 8,8,6.2 M 6.1,6.4 L 6.8,5 L 8,4.5 L 9.3,5 L 9.8,6.4 L 9,7.6 L 8,8.3 L 8,9.4 M 8,11.3 L 8,11.4"},
    {"note", "M 2,3 L 14,3 L 14,11 L 8,11 L 5,14 L 5,11 L 2,11 Z M 5,5.8 L 11,5.8 M 5,8.2 L 9,8.2"},
    {"shield", "M 8,1.8 L 13.5,4 L 13.5,8 L 12,11.5 L 8,14.2 L 4,11.5 L 2.5,8 L 2.5,4 Z"},
    {"company", "M 3,14 L 3,2.5 L 10,2.5 L 10,14 M 10,7 L 13.3,7 L 13.3,14 M 1.5,14 L 14.5,14 M 5.5,5.5 L 7.5,5.5 "
                "M 5.5,8.5 L 7.5,8.5 M 5.5,11.5 L 7.5,11.5"},
    {"clock", "O 8,8,6.2 M 8,4.3 L 8,8 L 10.8,9.8"},
    {"tag", "M 2.5,2.5 L 8,2.5 L 14,8.5 L 8.5,14 L 2.5,8 Z O 5.4,5.4,0.9"},
    {"store", "M 2,14 L 2,6 L 8,2.3 L 14,6 L 14,14 M 5,14 L 5,8.5 L 11,8.5 L 11,14 M 5,11.2 L 11,11.2"},
    {"return", "M 5.5,1.7 L 2.5,4.7 L 5.5,7.7 M 2.5,4.7 L 13,4.7 L 13,13.5 L 4,13.5"},
    {"key", "O 5,11,2.8 M 7,9 L 13.5,2.5 M 11.2,4.8 L 13.2,6.8 M 9.3,6.7 L 10.8,8.2"},
    {"lock", "M 3.5,7.5 L 12.5,7.5 L 12.5,14 L 3.5,14 Z M 5.5,7.5 L 5.5,4.5 L 6.4,2.9 L 8,2.2 L 9.6,2.9 L 10.5,4.5 "
             "L 10.5,7.5 M 8,10 L 8,11.5"},
    {"car", "M 3.7,11 L 2,11 L 2,8 L 4,7.3 L 5.6,4.3 L 10.4,4.3 L 12,7.3 L 14,8 L 14,11 L 12.3,11 M 6.7,11 L 9.3,11 "
            "M 4,7.3 L 12,7.3 O 5.2,11,1.5 O 10.8,11,1.5"},
    {"page", "M 4,2 L 9,2 L 12,5 L 12,14 L 4,14 Z M 9,2 L 9,5 L 12,5 M 6,8 L 10,8 M 6,11 L 10,11"},
};

// What a button does shows in its caption; the first word found decides.
const std::pair<const char*, const char*> commands[] = {
    {"增加分类", "addfolder"},
    {"修改分类", "editfolder"},
    {"删除分类", "deletefolder"},
    {"增加明细", "addline"},
    {"删除明细", "deleteline"},
    {"反审", "uncheck"},
    {"弃审", "uncheck"},
    {"审核", "check"},
    {"保存", "save"},
    {"打印设置", "setup"},
    {"自定义打印", "setup"},
    {"打印", "print"},
    {"预览", "page"},
    {"删", "delete"},
    {"修改", "edit"},
    {"撤销", "undo"},
    {"刷新", "refresh"},
    {"导出", "export"},
    {"排序", "sort"},
    {"过滤", "filter"},
    {"展开", "tree"},
    {"密码", "key"},
    {"权限", "lock"},
    {"类别", "folder"},
    {"设置", "columns"},
    {"明细账", "rows"},
    {"付款单", "bill"},
    {"入账", "book"},
    {"状态", "flag"},
    {"故障", "fault"},
    {"原因", "question"},
    {"备注", "note"},
    {"保险", "shield"},
    {"索赔", "company"},
    {"进货历史", "store"},
    {"历史", "clock"},
    {"价格", "tag"},
    {"仓库", "store"},
    {"退货", "return"},
    {"换", "swap"},
    {"打开", "open"},
    {"查", "find"},
    {"检索", "find"},
    {"定位", "locate"},
    {"款", "money"},
    {"账", "money"},
    {"关闭", "exit"},
    {"退出", "exit"},
    {"新单", "new"},
    {"新", "add"},
    {"增", "add"},
    {"首", "first"},
    {"末", "last"},
    {"上一", "previous"},
    {"下一", "next"},
    {"复制", "copy"},
    {"缩放", "zoom"},
    {"放大", "zoom"},
    {"缩小", "smaller"},
    {"选", "pick"},
};

// What pictures without a file stand for.
const QHash<QString, QString> pictures = {
    {"ok", "check"},     {"cancel", "uncheck"},   {"u_close", "exit"},   {"close", "tree"},    {"search", "find"},
    {"query", "find"},   {"plus", "add"},         {"insert", "add"},     {"del", "delete"},    {"delete_2", "delete"},
    {"clear", "delete"}, {"printsetup", "setup"}, {"printset", "setup"}, {"prev", "previous"}, {"retrieve", "refresh"},
    {"b_exit", "exit"},  {"sign", "page"},        {"module", "folder"},
};

// A picture is named like u_print_color or wtb_save.
QPixmap picture(QString name, int size) {
    // Takes off a prefix and the colour suffix in one go: u_print_color becomes print, wtb_save
    // becomes save.
    static const QRegularExpression decoration("^(wtb|ws|u)_|_color$");
    // Names with an entry of their own are left whole. u_close leads to exit, but without its
    // prefix it would be close, which leads to tree.
    if (!pictures.contains(name))
        name.remove(decoration);
    // A name without an alias stands for itself. wtb_del, for one, has become del by now and turns
    // into delete here.
    name = pictures.value(name, name);
    // A null pixmap tells the caller that there is no such drawing; going on would give a
    // transparent picture that looks like a valid one.
    if (!drawings.contains(name))
        return {};
    // At a ratio of 1.5 a size of 20 gets 30 by 30 real pixels, while the painter still reckons
    // from 0 to 20. The application object must exist by the time this runs.
    const double scale = qApp->devicePixelRatio();
    QPixmap drawn(QSize(size, size) * scale);
    drawn.setDevicePixelRatio(scale);
    // A new pixmap's content is undefined until it is filled.
    drawn.fill(Qt::transparent);
    QPainter painter(&drawn);
    Glyph::draw(painter, name, QRectF(0, 0, size, size), Look::accent);
    return drawn;
}

// The constant exists for what its initialiser does. Only the function's address is stored then;
// no picture is drawn before somebody asks for one.
const bool offered = [] {
    Pictures::draw = picture;
    return true;
}();
} // namespace

// The order of the table matters, because words contain each other. 反审核 holds both 反审 and 审核 and
// gets uncheck because 反审 stands first. A new word belongs above the shorter ones that its
// captions also contain.
QString Glyph::of(const QString& caption) {
    for (const auto& [word, glyph] : commands)
        if (caption.contains(QString::fromUtf8(word)))
            return glyph;
    // A caption without a known word still gets a drawing.
    return "page";
}

// Builds the path in units of the 16 by 16 grid and leaves the scaling to the painter. An unknown
// name yields an empty path, so nothing appears.
void Glyph::draw(QPainter& painter, const QString& name, const QRectF& place, const QColor& color) {
    QPainterPath path;
    // The letter stays in force until the next one: M 8,5 L 8,11 first notes M, moves to 8,5, then
    // notes L and draws to 8,11.
    char step = 0;
    for (const QByteArray& word : drawings.value(name).split(' ')) {
        // Length tells letters from numbers, as even the shortest point, such as 8,8, has three
        // characters. Words are split at single spaces, so a drawing continued on a second line of
        // the table needs a space at the end of the first.
        if (word.size() <= 1) {
            step = word.isEmpty() ? 0 : word[0];
            // Z takes no numbers and therefore acts at once; another letter has to follow before
            // the next point.
            if (step == 'Z')
                path.closeSubpath();
            continue;
        }
        // QByteArray reads numbers with a decimal point whatever the user's locale.
        const auto numbers = word.split(',');
        const QPointF point(numbers[0].toDouble(), numbers[1].toDouble());
        // Everything but M and L is taken for a circle and needs a third number, the radius: O
        // 8,8,6 lies around the middle and reaches from 2 to 14.
        if (step == 'M')
            path.moveTo(point);
        else if (step == 'L')
            path.lineTo(point);
        else
            path.addEllipse(point, numbers[2].toDouble(), numbers[2].toDouble());
    }
    // The caller goes on painting with its own pen and coordinates, as ToolbarButton does with its
    // caption, so all changes are undone at the end.
    painter.save();
    painter.setRenderHint(QPainter::Antialiasing);
    // Translating before scaling keeps the offset in the caller's units. In a place of 20 by 20 at
    // 8,8 the grid point 8,8 lands at 18,18.
    painter.translate(place.topLeft());
    painter.scale(place.width() / 16, place.height() / 16);
    // The pen is scaled along with the grid: 1.2 becomes 1.5 at a size of 20. The round caps turn
    // very short lines, like the last one of fault, into dots.
    painter.setPen(QPen(color, 1.2, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
    painter.setBrush(Qt::NoBrush);
    painter.drawPath(path);
    painter.restore();
}
