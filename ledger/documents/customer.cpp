/*
 * Looks up a customer in the one table that the first four characters of his code point to.
 */
#include "ledger/documents/customer.h"

#include "runtime/database/u_transaction.h"
#include "runtime/values/functions.h"

std::optional<Customer> Customer::read(const String& code) {
    static const std::pair<const char*, const char*> tables[] = {
        {"LSKH", "select customer_id, cz, address from BA_qxqp_repair_salecustomer_info where customer_id = ?"},
        {"QXKH", "select customer_id, cz, address from BA_qxqp_repair_repaircustomer_info where customer_id = ?"},
        {"YXKH", "select kh_bh, kh_name, dz from HY_qxqp_repair_zhengche_kh where kh_bh = ?"},
    };
    Customer customer;
    // The prefix is tested first, so a code with another beginning costs no query. A failed select
    // also ends in an empty result, as no second prefix can match.
    for (const auto& [prefix, select] : tables)
        if (Left(code, 4) == prefix && sqlca.Select(select, {code}, customer.code, customer.name, customer.address))
            return customer;
    return {};
}
