#include "workshop/receipts/itemform.h"

const ItemForm customerItem{
    .books = Books::customers,
    .total = "ysje",
    .discount = "by_3",
    .net = "bcfse",
    .waivesCents = true,
};

const ItemForm supplierItem{
    .books = Books::suppliers,
    .total = "zje",
    .discount = "yhje",
    .net = "yfje",
};
