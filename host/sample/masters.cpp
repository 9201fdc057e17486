/*
 * Writes the master data of the sample business: the company, vehicles with their owners, buyers,
 * suppliers, parts and repair items. Apart from the company, a record is built from fixed lists
 * and the loop index, appended to a member vector and written with add(), so later methods draw on
 * the same data as the tables hold. Suppliers must be made before parts, which look them up by
 * position. Only the stock quantities use pick(), so a change to the parts alters what later draws
 * return.
 */
#include "host/sample/samplebusiness.h"

#include "groundwork/f_get_py.h"

namespace {

struct Model {
    const char *name, *engine;
};
// Positions and length matter: makeVehicles gives the plate letters D1 to index 1, and the step of
// 5 and the offset of 20 in makeParts hold only while there are five models.
const std::vector<Model> models = {{"大众帕萨特", "BWH"},
                                   {"丰田凯美瑞2.5L双擎混动旗舰版", "2AZ"},
                                   {"本田雅阁", "K24"},
                                   {"别克君越2.0T自动豪华版", "LB8"},
                                   {"日产轩逸", "MR20"}};

const std::vector<const char*> streets = {"天河区体育西路", "天河区中山大道", "番禺区市桥北路", "白云区机场路",
                                          "海珠区江南大道", "越秀区东风中路", "荔湾区芳村大道", "佛山市桂城南海大道"};

// 34 names, one per vehicle; the other 6 of the 40 vehicles go to the companies below. The bound
// 37 in makeVehicles is 34 + 3 and has to follow when either list changes length.
const std::vector<const char*> owners = {"张伟",   "王秀英", "李国强", "刘洋",   "陈晓东", "杨丽娟", "赵志刚",
                                         "黄佩珊", "周杰",   "吴小莉", "徐建国", "孙雅芳", "胡志明", "朱敏仪",
                                         "高翔",   "林国栋", "何嘉欣", "郭永康", "马超",   "罗美玲", "梁启华",
                                         "宋佳",   "郑文辉", "谢婉婷", "韩冰",   "唐家伟", "冯少芬", "于海涛",
                                         "董洁",   "萧伟雄", "程静怡", "曹建平", "袁梦",   "邓国华"};
const std::vector<const char*> companies = {"广州顺风物流有限公司", "广州市番禺区恒达鸿运国际贸易有限公司",
                                            "广州市天河区星光建筑装饰工程有限公司"};

// Builds 11 digits: 13, the last digit of n, then eight digits. n = 3 gives 133 and 80231732. The
// width holds up to n = 273. Callers keep to separate ranges to get distinct numbers: vehicles
// take 0 to 39, buyers 60 to 69.
QString phone(int n) { return QString("13%1%2").arg(n % 10).arg(80012345 + n * 73129); }

} // namespace

void SampleBusiness::makeCompany() {
    // An update, not an insert, so the row with tybz '0' must already exist; run() throws when
    // Execute() reports failure.
    run("update fb_khzl set zgs = ?, gs = ?, lxdh = ?, cz = ?, dz = ? where tybz = '0'",
        {"广州骏达汽车服务集团", "广州骏达汽车维修有限公司", "020-38880001", "020-38880002",
         "广州市天河区黄埔大道西100号"});
}

void SampleBusiness::makeVehicles() {
    for (int i = 0; i < 40; ++i) {
        // Indices 34 to 39 modulo 3 give 1, 2, 0, 1, 2, 0, so each company gets two vehicles.
        const bool company = i >= static_cast<int>(owners.size());
        const Model& model = models[i % models.size()];
        const QDateTime since = daysAgo(400 - i * 8);
        // The clerks alternate and each has a serial of their own: the first three codes end in
        // C01-0001, L02-0001 and C01-0002.
        const Staff& clerk = staff[i % 2];

        Party vehicle;
        vehicle.name = company ? companies[i % companies.size()] : owners[i];
        vehicle.code = number("QXKH-", since, clerk.id);
        vehicle.address = QString("%1%2号").arg(streets[i % streets.size()]).arg(12 + i * 17);
        vehicle.phone = phone(i);
        const QString letter =
            i % models.size() == 1 ? "D1" : QString("ABCDEFGHJKLMNPQRSTUVWXYZ"[i * 5 % 24]); // hybrids
        // The number runs from 1024 to 9487, so it needs no padding and never repeats; vehicle 2
        // becomes 粤AL1458. From index 42 on it would have five digits.
        vehicle.plate = QString("粤A%1%2").arg(letter).arg(1024 + i * 217);
        vehicle.model = model.name;
        vehicle.engine = QString("%1%2").arg(model.engine).arg(310045 + i * 6151);
        // 17 characters, the length of a VIN: six fixed ones, two digits from 41 to 80, the R and
        // eight digits. From index 59 on the first number would need a third digit.
        vehicle.frame = QString("LSVAF4%1R%2").arg(41 + i).arg(22100345 + i * 90217);
        vehicle.opening = i == 4 || i == 19 ? 300 : 0;
        vehicles.push_back(vehicle);

        // Vehicle 0 has a term that began 345 days ago and ends in 20, with ns_date 30 days after
        // that; the last vehicle's term ends in 371 days.
        const int renewal = 20 + i * 9; // days until the insurance ends
        add("BA_qxqp_repair_repaircustomer_info", {{"mc", vehicle.plate},
                                                   {"pycode", f_get_py(vehicle.name)},
                                                   {"customer_id", vehicle.code},
                                                   {"phone", vehicle.phone},
                                                   {"mobile", vehicle.phone},
                                                   {"linkman", company ? "司机小王" : vehicle.name},
                                                   {"address", vehicle.address},
                                                   {"custsource", i % 3 ? "老客户介绍" : "路过"},
                                                   {"custtype", QString::number(i % 3 + 1)},
                                                   {"custarea", QString("000%1").arg(i % 3 + 2)},
                                                   {"custgrade", QString(QChar('A' + i % 4))},
                                                   {"custattach", "林晓敏"},
                                                   {"custflag", "1"},
                                                   {"regidate", since},
                                                   {"dept", "维修部"},
                                                   {"shares", "1"},
                                                   {"cz", vehicle.name},
                                                   {"cx", vehicle.model},
                                                   {"fdjhm", vehicle.engine},
                                                   {"cjhm", vehicle.frame},
                                                   {"bxzl", "交强险"},
                                                   {"bx_dates", today.addDays(renewal - 365)},
                                                   {"bx_datee", today.addDays(renewal)},
                                                   {"ns_date", today.addDays(renewal + 30)},
                                                   {"xszk", 1},
                                                   {"录入人", clerk.name},
                                                   {"bxgs", insurers[i % 2]}});
        // These rows go by the owner's name, so a company needs one although it has two vehicles.
        // Indices 34, 35 and 36 meet each of the three companies once; 37 to 39 would repeat them.
        if (!company || i < 37)
            add("fb_cz",
                {{"mc", vehicle.name}, {"qc", vehicle.opening}, {"tybz", 0}, {"pycode", f_get_py(vehicle.name)}});
    }
}

void SampleBusiness::makeBuyers() {
    // The first six are shops and get 老板 as their contact, the last four are persons and their own
    // contact. A new shop belongs before index 6, with the test i < 6 below moved along.
    const std::vector<const char*> names = {"天河小吴汽修店",
                                            "广州市番禺区大石联合汽车配件经营部",
                                            "广州市白云区机场路汽车快修服务中心",
                                            "大石轮胎店",
                                            "江燕洗车行",
                                            "石牌修理部",
                                            "赖永发",
                                            "司徒慧",
                                            "欧阳华",
                                            "招伟良"};
    for (int i = 0; i < static_cast<int>(names.size()); ++i) {
        const QDateTime since = daysAgo(300 - i * 20);
        Party buyer;
        buyer.name = names[i];
        // Serials are counted by prefix and staff together, so these codes start at 0001 although
        // L02 has already numbered vehicles.
        buyer.code = number("LSKH-", since, "L02");
        buyer.address = QString("%1%2号").arg(streets[i % streets.size()]).arg(201 + i * 6);
        buyer.phone = phone(i + 60);
        buyers.push_back(buyer);
        add("BA_qxqp_repair_salecustomer_info", {{"cz", buyer.name},
                                                 {"tybz", 0},
                                                 {"qc", 0},
                                                 {"pycode", f_get_py(buyer.name)},
                                                 {"phone", buyer.phone},
                                                 {"linkman", i < 6 ? "老板" : buyer.name},
                                                 {"customer_id", buyer.code},
                                                 {"address", buyer.address},
                                                 {"录入人", "林晓敏"},
                                                 {"payment", "现金"},
                                                 {"custtype", "1"},
                                                 {"custgrade", "B"},
                                                 {"custarea", QString("000%1").arg(i % 3 + 2)},
                                                 {"custattach", "林晓敏"}});
    }
}

void SampleBusiness::makeSuppliers() {
    // makeParts refers to these entries by position, 0 to 7, so new ones belong at the end. One
    // inserted in front would hand the filters, which name index 3, to the oil company now at
    // index 2.
    const struct {
        const char *name, *business;
        int opening;
    } all[] = {{"广州市越秀区永福国际汽车配件城日升商行", "日系配件", 2600},
               {"广州市越秀区永福国际汽车配件城德兴商行", "大众配件", 0},
               {"南方润滑油公司", "机油", 0},
               {"佛山精工滤清器厂", "滤清器", 0},
               {"佛山市南海区博亚汽车制动系统有限公司", "制动件", 1200},
               {"恒星蓄电池经销部", "蓄电池", 0},
               {"广州通达轮胎行", "轮胎", 0},
               {"华南汽车灯具厂", "灯具", 0}};
    for (const auto& one : all) {
        // Read before push_back, so the first supplier has index 0 and is dated 500 days ago, the
        // last 290.
        const int i = static_cast<int>(suppliers.size());
        const QDateTime since = daysAgo(500 - i * 30);
        Party supplier;
        supplier.name = one.name;
        supplier.code = number("GYSH-", since, "H03");
        supplier.address = QString("广州市越秀区永福路%1号").arg(15 + i * 8);
        supplier.phone = QString("020-8760%1").arg(1200 + i * 37);
        supplier.opening = one.opening;
        suppliers.push_back(supplier);
        // sh gets 15 digits, 44010 and a ten-digit number. That literal is too large for a 32-bit
        // int and so has a wider type, which keeps the sum from overflowing.
        add("BA_qxqp_repair_gonghuoshang_info", {{"gys_type", supplier.code},
                                                 {"gys_name", supplier.name},
                                                 {"pycode", f_get_py(supplier.name)},
                                                 {"zyyw", one.business},
                                                 {"dz", supplier.address},
                                                 {"lxr", i % 2 ? "李经理" : "陈小姐"},
                                                 {"dh", supplier.phone},
                                                 {"khh", "工行永福支行"},
                                                 {"sh", QString("44010%1").arg(6712345678 + i * 913)},
                                                 {"ywy", "黄建华"},
                                                 {"tybj", 0},
                                                 {"jsfs", i % 2 ? "1" : "2"},
                                                 {"qc", supplier.opening}});
    }
}

void SampleBusiness::makeParts() {
    // supplier is an index into the list made by makeSuppliers, and cost is the cost for the first
    // model. The order of the rows counts as well: the kits at the end join the first kind with
    // the fifth.
    const struct {
        const char *name, *unit, *category;
        int supplier, cost;
    } kinds[] = {{"机油滤清器(带旁通阀和放油螺栓垫片)", "个", "0003", 3, 18},
                 {"空气滤清器", "个", "0003", 3, 32},
                 {"汽油滤清器", "个", "0003", 3, 45},
                 {"空调滤清器", "个", "0003", 3, 28},
                 {"半合成机油4L", "桶", "0002", 2, 138},
                 {"全合成发动机机油5W-30(SP级,4L装)", "桶", "0002", 2, 265},
                 {"变速箱油", "瓶", "0002", 2, 56},
                 {"前刹车片", "套", "0004", 4, 168},
                 {"后刹车片", "套", "0004", 4, 145},
                 {"前刹车盘", "只", "0004", 4, 236},
                 {"刹车油", "瓶", "0004", 4, 26},
                 {"火花塞", "只", "0005", 0, 35},
                 {"点火线圈", "个", "0005", 1, 185},
                 {"正时皮带", "条", "0005", 1, 126},
                 {"水泵", "个", "0005", 0, 215},
                 {"节温器", "个", "0005", 0, 62},
                 {"氧传感器", "个", "0006", 1, 320},
                 {"蓄电池60AH", "个", "0006", 5, 380},
                 {"大灯灯泡", "只", "0006", 7, 22},
                 {"雨刮片", "套", "0007", 0, 48},
                 {"右倒车镜总成(电动折叠带加热转向灯)", "只", "0007", 0, 260},
                 {"左前大灯总成(LED带自动调平和日行灯)", "只", "0007", 7, 520},
                 {"前减震器", "只", "0005", 0, 295},
                 {"轮胎205/55R16", "条", "0007", 6, 410}};

    // With the models as the inner loop, kind k for model m lands at index k * 5 + m. The 24 kinds
    // give 120 parts, and the loops after this one rely on that layout.
    for (const auto& kind : kinds)
        for (size_t m = 0; m < models.size(); ++m) {
            const int n = static_cast<int>(parts.size()) + 1;
            Part part;
            part.code = QString::number(n).rightJustified(4, '0');
            part.name = kind.name;
            part.model = models[m].name;
            part.unit = kind.unit;
            part.category = kind.category;
            part.supplier = suppliers[kind.supplier].name;
            // Each letter has 24 places and no place is given twice: part 1 lies at A-2, part 23
            // at A-24, part 24 at B-1 and part 120 at F-1.
            part.place = QString("%1-%2").arg(QChar('A' + n / 24)).arg(n % 24 + 1);
            // Adds 5 % of the cost per model, cut to whole yuan. Multiplying before dividing keeps
            // small costs from losing the rise: 18 gives 18, 18, 19, 20 and 21, while 18 / 20
            // taken first would add 0 each time.
            part.cost = kind.cost + static_cast<int>(m) * kind.cost / 20;
            // as the coefficients of the code list have it, in whole yuan
            const bool cheap = bool(part.cost < Decimal(100));
            // A cost of exactly 100 already takes the lower factors. 18 * 1.6 = 28.8 becomes 29,
            // and 138 * 1.4 = 193.2 becomes 193.
            part.retail = Round(part.cost * Decimal(cheap ? "1.6" : "1.4"), 0);
            part.wholesale = Round(part.cost * Decimal(cheap ? "1.3" : "1.2"), 0);
            part.pinyin = f_get_py(part.name).text();
            // Document lines keep pointers to elements of this vector, so it has to be complete
            // before lines() is first called; a later push_back could move the elements and leave
            // those pointers dangling.
            parts.push_back(part);

            int stock = 0;
            for (const char* store : {"主仓库", "前台柜"}) {
                // stock is still 0 at the main store, so every part gets that row; the counter row
                // follows only for numbers divisible by 4, such as 0004 and 0008.
                if (stock && n % 4)
                    break; // only some parts lie at the counter, too
                // 3 to 32 pieces. It can't be 0, which the test above needs to tell the second
                // store from the first.
                const int quantity = 3 + pick(30);
                stock += quantity;
                add("HY_qxqp_qipei_KC_kucun_main", {{"pjbm", part.code},
                                                    {"pjmc", part.name},
                                                    {"ck", store},
                                                    {"cd", "原厂"},
                                                    {"cx", part.model},
                                                    {"cangwei", part.place},
                                                    {"dw", part.unit},
                                                    {"pycode", part.pinyin},
                                                    {"所属类型", part.category},
                                                    {"kcl", quantity},
                                                    {"pjjj", part.cost},
                                                    {"zxjj", part.cost},
                                                    {"xsj", part.retail},
                                                    {"pfj", part.wholesale}});
            }
            // Comes after the stores because it carries the sum of their quantities.
            add("ba_car_partinfo_list", {{"配件编码", part.code},
                                         {"配件名称", part.name},
                                         {"配件规格", "标准"},
                                         {"单位", part.unit},
                                         {"商品类别", part.category},
                                         {"所属车型", part.model},
                                         {"品牌", "原厂"},
                                         {"供应商", part.supplier},
                                         {"货位", part.place},
                                         {"库存量", QString::number(stock)},
                                         {"进价", part.cost},
                                         {"销售价格", part.retail},
                                         {"批发价", part.wholesale},
                                         {"开单价", part.retail},
                                         {"库存上限", 60},
                                         {"库存下限", 3}});
            add("fb_pjsx",
                {{"pjbm", part.code}, {"pjmc", part.name}, {"cd", "原厂"}, {"cx", part.model}, {"dw", part.unit}});
        }

    // Parts of neighbouring models fit one another; services come as kits of filter and oil.
    for (size_t i = 0; i < parts.size(); i += 5) {
        // Written in both directions, so either part leads to the other. Each step passes one
        // kind: 0001 goes with 0002, then 0006 with 0007. i + 1 stays in range because the size is
        // a multiple of 5.
        add("fb_hhj", {{"pjbm", parts[i].code}, {"hhjbm", parts[i + 1].code}, {"hhjmc", parts[i + 1].name}});
        add("fb_hhj", {{"pjbm", parts[i + 1].code}, {"hhjbm", parts[i].code}, {"hhjmc", parts[i].name}});
    }
    // parts[m] is the oil filter for model m, and 20 + m is the fifth kind, an engine oil, for the
    // same model (4 * 5 = 20): 0001 leads to 0021. A kind inserted before the oil shifts the
    // offset.
    for (size_t m = 0; m < models.size(); ++m)
        add("fb_tj", {{"pjbm", parts[m].code}, {"tjbm", parts[20 + m].code}, {"tjmc", parts[20 + m].name}});
}

void SampleBusiness::makeRepairItems() {
    const struct {
        const char *category, *name, *craft;
        int price, hours;
    } all[] = {{"00001", "更换机油机滤", "机修", 50, 1},   {"00001", "全车检查", "机修", 80, 1},
               {"00001", "更换空气滤清器", "机修", 20, 1}, {"00001", "四轮定位", "机修", 180, 2},
               {"00002", "更换正时皮带", "机修", 480, 5},  {"00002", "清洗节气门", "机修", 150, 1},
               {"00002", "更换水泵", "机修", 360, 4},      {"00002", "更换火花塞", "机修", 80, 1},
               {"00003", "更换前刹车片", "机修", 120, 1},  {"00003", "更换后刹车片", "机修", 120, 1},
               {"00003", "更换前减震器", "机修", 260, 3},  {"00004", "空调加雪种", "电工", 180, 1},
               {"00004", "检修电路", "电工", 200, 2},      {"00004", "更换蓄电池", "电工", 30, 1},
               {"00005", "前保险杠喷漆", "喷漆", 450, 4},  {"00005", "左前门钣金", "钣金", 380, 4},
               {"00005", "左前门喷漆", "喷漆", 420, 4},    {"00005", "全车抛光", "美容", 300, 3}};
    for (const auto& one : all) {
        // Appended before the row is written, because the item's number is the size after it: X001
        // for the first, X018 for the last.
        repairs.emplace_back(one.name, one.craft, one.price);
        // pgzje is gsdj times pgzgs, so the rate of 60 stands here twice and both must change
        // together; 5 hours give 300. xlf isn't derived from the hours.
        add("BA_qxqp_repair_xiangmu_info", {{"lb", one.category},
                                            {"xmbh", QString("X%1").arg(repairs.size(), 3, 10, QChar('0'))},
                                            {"mc", one.name},
                                            {"wxgz", one.craft},
                                            {"xlf", one.price},
                                            {"pgzje", one.hours * 60},
                                            {"gsdj", 60},
                                            {"pgzgs", one.hours},
                                            {"tybz", 0},
                                            {"pycode", f_get_py(one.name)}});
    }
}
