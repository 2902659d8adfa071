#pragma once

#include "kivedit/reports/bill/detail_output.h"
#include "kivedit/reports/typed_boards/board_file.h"

// The reports over boards that were typed in. Reports read boards from the drawing, so these stand in it
// while they are read. They are gone before the workbook's path is asked for, which may save the drawing.

void reportDetailTable(const TypedBoards& boards, int batch, const DetailOutput& output);
void reportFeedingDetail(const TypedBoards& boards, int batch);
void reportPrices(const TypedBoards& boards, int batch);
void reportProcesses(const TypedBoards& boards);
