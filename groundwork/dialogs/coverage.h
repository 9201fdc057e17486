#pragma once

class DataWindow;

// Says below the title of a paper which rows it has and adds up: what `list` was asked for, and what its user leaves
// out of it.
void sayCoverage(DataWindow& paper, const DataWindow& list);
