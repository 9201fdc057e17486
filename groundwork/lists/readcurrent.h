#pragma once

class DataWindow;

// After a card or a payment, in a list where nothing is typed: shows the current record as it is stored now. The whole
// list is read only where that one is gone, or left out by the filter. What can't be read stays as it was.
void readCurrent(DataWindow& list);
