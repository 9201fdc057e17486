#pragma once

#include "common/books/books.h"

// How the entry forms of customers and suppliers name what is typed into them, where the books don't.
struct ItemForm {
    const Books& books;
    QString discount, net; // of the document
    QString total = books.items.total;
    QString opening = books.items.before, closing = books.items.after;
    QString method = books.items.method;
    bool waivesCents = false; // the part of a total below one yuan is a discount from the start
};

extern const ItemForm customerItem;
extern const ItemForm supplierItem;
