/*
 * Defines both item forms; total, opening, closing and method come from the books.
 */
#include "workshop/receipts/itemform.h"

const ItemForm customerItem{
    .books = Books::customers,
    .discount = "by_3",
    .net = "bcfse",
    .waivesCents = true,
};

const ItemForm supplierItem{
    .books = Books::suppliers,
    .discount = "yhje",
    .net = "yfje",
};
